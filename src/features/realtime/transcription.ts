import { storedKeys } from '#base/stored.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { resetAudioHealthMarks } from './audio/healthMarks.ts';
import { startRealtimeCapture } from './audio/realtimeCapture.ts';
import { closeSpareContext } from './audio/spareContext.ts';
import { channel } from './channel/channel.ts';
import { connectRealtime } from './channel/connect.ts';
import { watchRealtimeConnectivity } from './channel/connectivity.ts';
import { startRealtimeHealthMonitor } from './channel/healthMonitor.ts';
import { reconnectRealtimeNow } from './channel/reconnectNow.ts';
import { forceRealtimeReconnect } from './channel/reconnects.ts';
import { reportRealtimeChannel } from './channel/report.ts';
import { resetRealtimeSession } from './channel/reset.ts';
import { runSlowRecoveryNow } from './channel/slowRecoveryPlan.ts';
import { cancelReconnect } from './channel/socket.ts';
import { closeSpareSocket, openSpareSocket } from './channel/spareSocket.ts';
import { deleteConferenceRealtimeCheckpoint } from './checkpoints/keepCheckpoint.ts';
import { askRecordingCapabilities } from '#features/continuity/opening/capabilities.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';

/** The running recording as the service knows it. Nothing while it does without live transcription. */
export const managedRecording = (): ManagedRecording | undefined => channel.managed;

/** The moment of the running recording, once the service has made it. */
export const transcribedMomentId = (): number | undefined => channel.session.momentId;

/** Lets the service answer while the microphone opens. An earlier recording is taken up before it is connected. */
export function askAhead(ownerId: number): void {
  askRecordingCapabilities();
  if (storedKeys(keptRecordingPrefix(ownerId)).length === 0) openSpareSocket();
}

/** Lets go of what was opened ahead, and what nobody has taken. */
export function closeAhead(): void {
  closeSpareContext();
  closeSpareSocket();
}

/** The sound that the service gets, by which the copies on this device count. */
export function managedSound() {
  const { managed } = channel;
  return (
    managed && {
      id: managed.id,
      segment: () => ({
        ...managed.segment,
        mediaEndMs: managed.cursor.mediaEndMs + BigInt(channel.audio.path?.waitingMs?.() ?? 0),
      }),
    }
  );
}

/** From the first sound on: keeps transcribing, whatever happens to the sound and to the connection. */
export function followTranscription(): void {
  startRealtimeHealthMonitor();
  watchRealtimeConnectivity();
  // One that the service manages is connected before anything is captured.
  if (!channel.managed) void connectRealtime();
}

/** Stores what was heard a moment ago and would wait for the next write. */
export const storeLiveSound = (): void => void channel.managed?.queue.flush().catch(() => {});

/** Listens again after a pause. */
export function resumeRealtimeCapture(): void {
  startRealtimeCapture();
  resetAudioHealthMarks();
}

/** The microphone hears again, and the browser may not have noticed. */
export function wakeRealtimeAudio(): void {
  const { context } = channel.audio;
  if (context && context.state !== 'running') context.resume().catch(() => undefined);
}

/** Asks over a new connection. Tells whether there is anything to connect. */
export function takeNewConnection(): boolean {
  if (!channel.audio.context) return false;
  forceRealtimeReconnect();
  return true;
}

/** The user does not want to wait until live transcription comes back by itself. */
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

/** A finished conference recording is not to be continued by the next page. */
export function forgetConferenceRecording(): void {
  const { conference } = channel.session;
  if (!conference) return;
  const { ownerId, target } = conference;
  clearConferenceRecordingPointer(ownerId, target);
  channel.session.conference = undefined;
  void deleteConferenceRealtimeCheckpoint(ownerId, target);
}

/** The user is gone, and with them the recording: what was said is sent when they come back. */
export function leaveTranscription(): void {
  try {
    channel.managed?.note({ endAfterPageLoss: true });
  } catch {
    // The device is full. Its user is asked at the next sign-in.
  }
  resetRealtimeSession();
}
