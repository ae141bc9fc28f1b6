import { noteResumeConnectionFailure } from '#features/continuity/afterPageLoss.ts';
import { notifyContinuityRecovery } from '#features/continuity/opening/notifyRecovery.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { showLiveError, showTranscribeStatus } from '#features/recorderState/changes.ts';
import { currentTake, recordingGuard } from '#features/recorderState/currentTake.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { failedStep } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { finishRealtimeCapture } from '../audio/realtimeCapture.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { dropPartial } from '../events/runningContent.ts';
import { channel, type SlowRecovery } from './channel.ts';
import { markAudioIncomplete } from './incompleteAudio.ts';
import { stopRealtimeRecoveryWatchers } from './reset.ts';
import {
  failAttempt,
  isAttemptRunning,
  isSlowRecoveryCurrent,
  scheduleSlowRecovery,
} from './slowRecoveryPlan.ts';
import { cancelReconnect, dropSocket } from './socket.ts';

/*
 * How live transcription can end:
 * - `failRealtimeTransport`: the connection can't be kept. The phase of the recorder decides what follows.
 * - `goOnWithoutTranscription`: the recording continues, and live transcription is restarted later if possible.
 * - `endRealtimeTranscription` and `endSilentTranscription`: live transcription of this recording ends for good.
 * - `degradeRealtimeTranscription`: a recording starts without live transcription.
 */

/**
 * Gives up a connection that can't be kept. A running recording continues without live transcription, but a start
 * fails.
 */
export function failRealtimeTransport(): void {
  const { phase } = useRecorderStore.getState();
  // During a start, the message must say that nothing is recorded.
  const message = t(phase === 'starting' ? startFailure() : 'errors.recordingConnectionFailed');
  cancelReconnect();
  // During a pause, no words are lost, so show no error.
  if (phase === 'paused') return void goOnWithoutTranscription();
  if (phase === 'recording') return void goOnWithoutTranscription(message);
  if (phase === 'starting') failStart(message);
  endRealtimeTranscription(message);
}

/**
 * Returns the message for a failed start. If the service responds to requests but its socket never opens, the network
 * blocks live connections.
 */
export function startFailure(): TextKey {
  const isBlocked = channel.managed !== undefined && channel.connection.isBlocked;
  return isBlocked ? 'errors.liveConnectionsBlocked' : failedStep(useRecorderStore.getState());
}

function failStart(message: string): void {
  currentTake()?.cancelStart();
  const { managed } = channel;
  if (!managed) return;
  markAudioIncomplete();
  try {
    // Count all remaining attempts as failed, so that this recording is stopped and not continued later.
    while (!managed.resumeAbandoned) noteResumeConnectionFailure(managed);
  } catch (failure) {
    // Even if this can't be stored, the start must end.
    console.warn('[realtime-channel]', failure);
  }
  managed.dispose(new UserFacingError(message));
  notifyContinuityRecovery();
}

/**
 * Lets the recording continue without live transcription, and plans to restart it. Resolves when the capture for live
 * transcription has ended.
 */
export async function goOnWithoutTranscription(message?: string): Promise<void> {
  if (channel.slowRecovery && isAttemptRunning(channel.slowRecovery)) {
    // `runSlowRecovery` ends the attempt.
    channel.slowRecovery.stage = 'failing';
    return;
  }
  const { managed } = channel;
  if (managed && !managed.stopping) channel.slowRecovery ??= newSlowRecovery();
  const recovery = channel.slowRecovery;
  if (recovery) failAttempt(recovery);

  markAudioIncomplete();
  currentTake()?.detachFromRealtimeClock();
  dropSocket();
  if (message) showLiveError(message);
  showTranscribeStatus('degraded');
  await closeCapture(recovery);
}

const newSlowRecovery = (): SlowRecovery => {
  const recovery: SlowRecovery = {
    stage: 'waiting',
    isCurrent: recordingGuard(),
    onLiveEdge: (failure) => reachLiveEdge(recovery, failure),
    failures: 0,
    dueAt: 0,
    isOffline: !navigator.onLine,
  };
  return recovery;
};

/** Notes the position of the live edge, unless the attempt has failed. */
function reachLiveEdge(recovery: SlowRecovery, failure: unknown): void {
  const { managed, connection } = channel;
  const hasAttempt = recovery.stage === 'connecting' || recovery.stage === 'tried';
  if (!isSlowRecoveryCurrent(recovery) || !hasAttempt) return;
  if (failure) return failRealtimeTransport();
  if (!connection.socket || !managed) return;
  const { generation, segment, cursor } = managed;
  const { sequence, mediaEndMs } = cursor;
  recovery.baseline = { generation, segmentId: segment.segmentId, sequence, mediaEndMs };
}

async function closeCapture(recovery?: SlowRecovery): Promise<void> {
  const isCurrent = recordingGuard();
  await finishRealtimeCapture().catch(() => (channel.counters.isAudioIncomplete = true));
  if (!isCurrent()) return;
  channel.capturePhase = 'closed';
  teardownRealtimeAudioGraph();
  if (!recovery) return;
  recovery.stage = 'waiting';
  scheduleSlowRecovery(recovery);
}

function endForGood(failure?: string): void {
  channel.isTerminal = true;
  if (isRecording(useRecorderStore.getState())) {
    currentTake()?.detachFromRealtimeClock();
    // Sound from here on reaches the service only with the upload.
    markAudioIncomplete();
  }
  teardownRealtimeAudioGraph();
  dropPartial();
  showLiveError(failure);
  showTranscribeStatus('degraded');
}

/** Ends live transcription for good, and shows the message or a general error. */
export const endRealtimeTranscription = (message: string): void =>
  endForGood(message || t('errors.realtimeFailed'));

/** Ends live transcription for good, without an error, because nobody has spoken. */
export const endSilentTranscription = (): void => endForGood();

/** Lets a start continue without live transcription, and shows no error. */
export function degradeRealtimeTranscription(): void {
  teardownRealtimeAudioGraph();
  stopRealtimeRecoveryWatchers();
  showTranscribeStatus('degraded');
}
