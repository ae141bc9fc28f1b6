import { reattachManagedRecording } from '#features/continuity/opening/reattach.ts';
import { showConnectingAgain } from '#features/recorderState/changes.ts';
import { currentMediaEndMs, currentTake } from '#features/recorderState/currentTake.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { createRealtimeAudioGraph } from '../audio/graph.ts';
import { startRealtimeCapture } from '../audio/realtimeCapture.ts';
import { skipToCurrentSound } from '../session/recordedPosition.ts';
import { forgetCaptureIntent, rememberCaptureIntent } from './captureIntent.ts';
import { channel, type SlowRecovery } from './channel.ts';
import { connectRealtime } from './connect.ts';
import { startRealtimeHealthMonitor } from './healthMonitor.ts';
import { reportRealtimeChannel } from './report.ts';
import { isAttemptRunning, isSlowRecoveryCurrent } from './slowRecoveryPlan.ts';
import { failRealtimeTransport } from './transcriptionLoss.ts';

const progressLimitMs = 20_000;

/** Tries to restart live transcription for a recording that continues without it. */
export async function runSlowRecovery(recovery: SlowRecovery): Promise<void> {
  const { connection } = channel;
  if (!isSlowRecoveryCurrent(recovery) || isAttemptRunning(recovery)) return;
  if (connection.isConnecting || connection.socket) return;
  recovery.stage = 'connecting';
  recovery.baseline = undefined;
  channel.isRecovering = true;
  try {
    await reconnect(recovery);
  } catch (failure) {
    if (isSlowRecoveryCurrent(recovery)) {
      recovery.stage = 'failing';
      reportRealtimeChannel('slow_recovery_failed', { error: String((failure as Error)?.message) });
    }
  }
  if (!isSlowRecoveryCurrent(recovery)) return;
  channel.isRecovering = false;
  const hasFailed = recovery.stage === 'failing';
  // End the attempt before `failRealtimeTransport`, which leaves a running attempt alone.
  recovery.stage = 'tried';
  if (hasFailed) failRealtimeTransport();
}

/**
 * Captures the sound again, and connects to the service. Ends early if the recording no longer needs live transcription.
 */
async function reconnect(recovery: SlowRecovery): Promise<void> {
  const { managed } = channel;
  const stream = currentTake()?.sound?.stream;
  if (!stream || !managed) throw new Error('Realtime capture stream is missing');
  showConnectingAgain();
  // This attempt briefly pauses the recording at the service. Store that the user didn't want this pause, in case the
  // attempt fails.
  rememberCaptureIntent('active');
  const context = await createRealtimeAudioGraph(stream);
  if (!isSlowRecoveryCurrent(recovery)) return;
  if (Math.round(context.sampleRate) !== managed.segment.sampleRate)
    throw new Error('Realtime capture format changed');

  channel.capturePhase = 'capturing';
  await connectRealtime();
  assertConnected(recovery);

  const isHalted = () => isPaused(useRecorderStore.getState());
  const outcome = await reattachManagedRecording(managed, {
    capturedMediaEnd: currentMediaEndMs,
    assertActive() {
      if (!isSlowRecoveryCurrent(recovery) || recovery.stage === 'failing' || isHalted())
        throw new Error('Realtime recovery was superseded');
    },
  });
  if (outcome !== 'active' || isHalted())
    throw new Error('Realtime recovery requires explicit resume');
  assertConnected(recovery);
  forgetCaptureIntent();

  if (managed.liveOnly) skipToCurrentSound(managed);
  else recovery.onLiveEdge();
  startRealtimeCapture();
  startRealtimeHealthMonitor();
  showConnectingAgain();
  recovery.timer = setTimeout(() => {
    recovery.timer = undefined;
    if (!isSlowRecoveryCurrent(recovery)) return;
    reportRealtimeChannel('slow_recovery_progress_timeout');
    failRealtimeTransport();
  }, progressLimitMs);
}

/** Throws if the connection was lost, or the recording no longer needs this attempt. */
function assertConnected(recovery: SlowRecovery): void {
  const hasFailed = recovery.stage === 'failing' || !channel.connection.socket;
  if (hasFailed || !isSlowRecoveryCurrent(recovery))
    throw new Error('Realtime recovery transport failed');
}
