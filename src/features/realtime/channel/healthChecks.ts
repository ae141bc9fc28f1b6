import { pcmFramesDurationMs } from '#features/continuity/pcm.ts';
import { showTranscribeStatus } from '#features/recorderState/changes.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { reportRealtimeAudio } from '../audio/report.ts';
import { isSocketCongested, isSocketReady } from '../audio/socketReadiness.ts';
import { backlogLimitMs } from './beginOnSocket.ts';
import { channel } from './channel.ts';
import { forceRealtimeReconnect } from './reconnects.ts';
import { reportRealtimeChannel } from './report.ts';
import { restartAtLiveEdge } from './restart.ts';
import type { AudioContextStallRecovery } from './stallRecovery.ts';

/** What a health check can do to solve a problem. */
export interface HealthRemedies {
  stall: AudioContextStallRecovery;
  /** Resumes the audio context, and sends waiting frames. */
  nudge(): void;
  /** Whether the page may already show that the connection is lost. */
  mayShowLoss(): boolean;
  reportSilence(): void;
}

/** Looks for one kind of problem, and does something about it. Returns whether there is a problem. */
type Check = (remedies: HealthRemedies) => boolean;

const stallLimitMs = 2000;
const silentTranscriptMs = 15_000;

/** Runs the checks in order. After the first check that finds a problem, the others wait for the next call. */
export function checkHealth(remedies: HealthRemedies): void {
  if (isSystemAudioSilent()) remedies.reportSilence();
  if (isResting() || checks.some((check) => check(remedies))) return;
  const { socket } = channel.connection;
  const { transcribeStatus } = useRecorderStore.getState();
  if (isSocketReady(socket) && !channel.slowRecovery && transcribeStatus === 'reconnecting')
    showTranscribeStatus('live');
  channel.audio.lastReport = '';
}

function isSystemAudioSilent(): boolean {
  const { phase, source } = useRecorderStore.getState();
  return (
    phase !== 'paused' &&
    source !== 'microphone' &&
    channel.counters.capturedAudioMs >= silentTranscriptMs &&
    channel.progress.transcriptEndMs === 0
  );
}

/** Whether live sound should come in. After a pause, this begins when the service has resumed the recording. */
const expectsSound = (): boolean =>
  channel.audio.isCapturing && !isPaused(useRecorderStore.getState());

/** Whether there is nothing to check. Without new sound, only a managed recording still sends its stored frames. */
function isResting(): boolean {
  if (currentTake()?.clock.isSuspended) return true;
  const { connection, managed, queue } = channel;
  const isSending = queue.length > 0 || (connection.socket?.bufferedAmount ?? 0) > 0;
  return !expectsSound() && !(managed && isSending);
}

const checkCapture: Check = ({ stall, nudge, mayShowLoss }) => {
  const { audio } = channel;
  const { capturedAt } = audio;
  if (!expectsSound() || Date.now() - capturedAt <= stallLimitMs) return false;
  audio.isStalled = true;
  reportRealtimeAudio('audio_capture_stalled');
  nudge();
  const phone = currentTake()?.sound?.phone;
  if (document.visibilityState === 'visible') {
    if (phone) phone.drain().catch(() => {});
    else if (stall.recover(capturedAt)) reportRealtimeAudio('audio_capture_recovery_attempt');
  }
  showLoss(mayShowLoss());
  return true;
};

const checkBacklog: Check = () => {
  const { connection, managed, counters, queue, sampleRate } = channel;
  if (managed || !counters.isEstablished || connection.isConnecting || !navigator.onLine)
    return false;
  if (pcmFramesDurationMs(queue, sampleRate) <= backlogLimitMs) return false;
  reportRealtimeAudio('audio_backlog_exceeded');
  restartAtLiveEdge('pending_audio');
  return true;
};

const checkServiceProgress: Check = () => {
  const { connection, managed, counters, progress } = channel;
  if (managed || connection.isConnecting || !isSocketReady(connection.socket)) return false;
  if (!progress.stalled(counters.capturedAudioMs, Date.now())) return false;
  reportRealtimeChannel('agent_audio_progress_stalled', {
    accepted_audio_ms: progress.acceptedAudioMs,
    transcript_audio_end_ms: progress.transcriptEndMs,
    captured_audio_ms: Math.round(counters.capturedAudioMs),
  });
  restartAtLiveEdge('agent_audio_progress');
  return true;
};

const checkSocketBuffer: Check = () => {
  const { connection, counters } = channel;
  const { socket } = connection;
  if (!socket || !isSocketCongested(socket)) {
    counters.backpressureSince = 0;
    return false;
  }
  reportRealtimeAudio('websocket_backpressure');
  counters.backpressureSince ||= Date.now();
  if (Date.now() - counters.backpressureSince >= stallLimitMs) {
    reportRealtimeChannel('backpressure_timeout', { buffered_amount: socket.bufferedAmount });
    forceRealtimeReconnect();
  }
  return true;
};

const checkSending: Check = ({ mayShowLoss }) => {
  const isStalled = Date.now() - channel.audio.sentAt > stallLimitMs;
  if (!channel.connection.isStarted || !isStalled) return false;
  reportRealtimeAudio('audio_send_stalled');
  wakeAudioPacer();
  showLoss(mayShowLoss());
  return true;
};

const checks = [checkCapture, checkBacklog, checkServiceProgress, checkSocketBuffer, checkSending];

function showLoss(mayShow: boolean): void {
  const isGivenUp = useRecorderStore.getState().transcribeStatus === 'degraded';
  if (mayShow && !isGivenUp) showTranscribeStatus('reconnecting');
}
