import { cancelAudioPacer, wakeAudioPacer } from '../audio/pacing.ts';
import { framesFromResendPoint, pcmFramesDurationMs } from '#features/continuity/pcm.ts';
import { encodeRealtimeMessage } from '#features/continuity/messages.ts';
import { buildRealtimeStartMessage } from '../protocol/startMessage.ts';
import {
  showLiveError,
  showTranscribeStatus,
  showConnectingAgain,
} from '#features/recorderState/changes.ts';
import { channel } from './channel.ts';
import { reportRealtimeChannel } from './report.ts';
import { restartAtLiveEdge, trimToFreshSession } from './restart.ts';

const overlapMs = 2000;
export const backlogLimitMs = 8000;

/** Starts the session on an open socket, or continues it there. */
export function beginOnSocket(socket: WebSocket): void {
  const { connection, managed, counters, session } = channel;
  connection.deferredOpen = undefined;
  cancelAudioPacer();
  if (!managed && !prepareQueue(socket)) return;
  if (!connection.isStarted) sendStart(socket);
  const now = Date.now();
  channel.progress.resume(now);
  // Without a socket, no frame could be sent, so measure the delay of the next frame from now.
  channel.audio.sentAt = now;
  counters.backpressureSince = 0;
  counters.isEstablished = true;
  reportRealtimeChannel('open');
  if (channel.slowRecovery) {
    showConnectingAgain();
  } else {
    showTranscribeStatus('live');
    if (session.serverSequence > 0n) showLiveError();
  }
  wakeAudioPacer();
}

function sendStart(socket: WebSocket): void {
  socket.send(encodeRealtimeMessage(buildRealtimeStartMessage()));
  channel.connection.isStarted = true;
}

/**
 * Chooses the first frames for this socket. Returns false if the backlog was too long, so that the session has ended.
 */
function prepareQueue(socket: WebSocket): boolean {
  const { counters, recentAudio, sampleRate } = channel;
  if (counters.isEstablished)
    channel.queue = framesFromResendPoint(
      recentAudio.snapshot(),
      counters.resendMarker ?? 0n,
      sampleRate,
      overlapMs,
    );
  if (pcmFramesDurationMs(channel.queue, sampleRate) <= backlogLimitMs) return true;
  if (!counters.isEstablished) {
    trimToFreshSession();
    return true;
  }
  sendStart(socket);
  const hasSessionEnded = restartAtLiveEdge('reconnect_backlog');
  return !hasSessionEnded;
}
