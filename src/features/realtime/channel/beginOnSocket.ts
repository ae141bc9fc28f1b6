import { encodeRealtimeMessage } from '#features/continuity/messages.ts';
import { framesFromResendPoint, pcmFramesDurationMs } from '#features/continuity/pcm.ts';
import {
  showLiveError,
  showTranscribeStatus,
  showConnectingAgain,
} from '#features/recorderState/changes.ts';
import { cancelAudioPacer, wakeAudioPacer } from '../audio/pacing.ts';
import { buildRealtimeStartMessage } from '../protocol/startMessage.ts';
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
  // START contains the position of the first frame, so choose the frames before it.
  if (!managed) chooseFrames();
  if (!connection.isStarted) {
    socket.send(encodeRealtimeMessage(buildRealtimeStartMessage()));
    connection.isStarted = true;
  }
  // A restart ends the session that START names, so START comes first.
  if (isBacklogTooLong() && restartAtLiveEdge('reconnect_backlog')) return;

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

/**
 * Chooses the frames with which a new socket begins. A later socket repeats what the last one may not have delivered. The
 * first one skips a long backlog.
 */
function chooseFrames(): void {
  const { counters, recentAudio, sampleRate } = channel;
  if (counters.isEstablished)
    channel.queue = framesFromResendPoint(
      recentAudio.snapshot(),
      counters.resendMarker ?? 0n,
      sampleRate,
      overlapMs,
    );
  else if (isBacklogTooLong()) trimToFreshSession();
}

const isBacklogTooLong = (): boolean =>
  pcmFramesDurationMs(channel.queue, channel.sampleRate) > backlogLimitMs;
