import { storedKeys } from '#base/stored.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { requestRecordingCapabilities } from '#features/continuity/opening/capabilities.ts';
import { showConnectingAgain, showTranscribeStatus } from '#features/recorderState/changes.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { resetAudioHealthMarks } from './audio/healthMarks.ts';
import { startRealtimeCapture } from './audio/realtimeCapture.ts';
import { isSocketReady } from './audio/socketReadiness.ts';
import { channel } from './channel/channel.ts';
import { connectRealtime } from './channel/connect.ts';
import { watchRealtimeConnectivity } from './channel/connectivity.ts';
import { startRealtimeHealthMonitor } from './channel/healthMonitor.ts';
import { markAudioIncomplete } from './channel/incompleteAudio.ts';
import { reconnectRealtimeNow } from './channel/reconnectNow.ts';
import { forceRealtimeReconnect } from './channel/reconnects.ts';
import { reportRealtimeChannel } from './channel/report.ts';
import { resetRealtimeSession } from './channel/reset.ts';
import { runSlowRecoveryNow } from './channel/slowRecoveryPlan.ts';
import { cancelReconnect } from './channel/socket.ts';
import { openSpareSocket } from './channel/spareSocket.ts';
import { deleteConferenceRealtimeCheckpoint } from './checkpoints/keepCheckpoint.ts';
import { placeAfterMissedSound, placeToleranceMs } from './session/recordedPosition.ts';

/** Returns the running recording if the service manages it. Undefined without live transcription. */
export const managedRecording = (): ManagedRecording | undefined => channel.managed;

/** Returns the moment of the running recording, or undefined before the service has created it. */
export const transcribedMomentId = (): number | undefined => channel.session.momentId;

/**
 * Sends the first requests of a start while the microphone opens. Opens no socket if an earlier recording must be
 * attached first.
 */
export function connectInAdvance(ownerId: number): void {
  requestRecordingCapabilities();
  if (storedKeys(keptRecordingPrefix(ownerId)).length === 0) openSpareSocket();
}

/** Returns the position of the live sound, by which the copies on this device measure time. */
export function managedSound() {
  const { managed } = channel;
  return (
    managed && {
      id: managed.id,
      segment: () => ({ ...managed.segment, mediaEndMs: managed.cursor.mediaEndMs }),
    }
  );
}

/** Watches the sound and the connection while the recording runs, and restores them after a failure. */
export function followTranscription(): void {
  startRealtimeHealthMonitor();
  watchRealtimeConnectivity();
  // Connect now, unless the recording is managed. A managed recording connects before its sound is captured.
  if (!channel.managed) void connectRealtime();
}

/** Captures live sound again after a pause. */
export function resumeRealtimeCapture(): void {
  startRealtimeCapture();
  resetAudioHealthMarks();
}

/** Whether live transcription was given up for now, and is restarted later. */
export const isTranscriptionGivenUp = (): boolean => channel.slowRecovery !== undefined;

/** Lets a recording continue before the service has resumed it. Live transcription lacks the sound until then. */
export function goOnBeforeService(): void {
  markAudioIncomplete();
  currentTake()?.detachFromRealtimeClock();
  channel.audio.capturedUntil = performance.now();
  if (isSocketReady(channel.connection.socket)) showConnectingAgain();
}

/** Transcribes the recording from now on, because the service has resumed it, too. */
export function catchUpWithRecording(): void {
  const missedMs = performance.now() - channel.audio.capturedUntil;
  if (missedMs > placeToleranceMs) placeAfterMissedSound();
  resumeRealtimeCapture();
  if (isSocketReady(channel.connection.socket)) showTranscribeStatus('live');
}

/** Resumes the audio context when the microphone delivers sound again, because the browser may not do that itself. */
export function wakeRealtimeAudio(): void {
  const { context } = channel.audio;
  if (context && context.state !== 'running') context.resume().catch(() => undefined);
}

/** Replaces the connection with a new one. Returns false if no live sound is being captured. */
export function replaceConnection(): boolean {
  if (!channel.audio.context) return false;
  forceRealtimeReconnect();
  return true;
}

/** Tries to restart live transcription now, instead of waiting for the next planned attempt. */
export function retryRealtimeTranscription(): void {
  const recorder = useRecorderStore.getState();
  if (!isRecording(recorder) || !navigator.onLine) return;
  if (recorder.transcribeStatus === 'degraded' && channel.slowRecovery) {
    reportRealtimeChannel('manual_slow_recovery');
    runSlowRecoveryNow(true);
  } else if (recorder.transcribeStatus === 'reconnecting') {
    cancelReconnect();
    reportRealtimeChannel('manual_reconnect');
    void reconnectRealtimeNow(true);
  }
}

/** Deletes the stored state of a finished conference recording, so that the next page doesn't continue it. */
export function deleteConferenceRecovery(): void {
  const { conference } = channel.session;
  if (!conference) return;
  const { ownerId, target } = conference;
  clearConferenceRecordingPointer(ownerId, target);
  channel.session.conference = undefined;
  void deleteConferenceRealtimeCheckpoint(ownerId, target);
}

/** Ends live transcription because the user has signed out. Their recording is finished after the next sign-in. */
export function endTranscriptionOnSignOut(): void {
  try {
    channel.managed?.keepIfChanged({ endAfterPageLoss: true });
  } catch {
    // If the device is full, this can't be stored. After the next sign-in, the page asks the user what to do with the
    // recording.
  }
  resetRealtimeSession();
}
