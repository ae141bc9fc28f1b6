import { waitsForUser } from './recordingStatus.ts';
import { useRecorderStore } from './recorderStore.ts';

/** What the one button does: whoever presses it in a pause for silence is not to be heard any more. */
export function togglePause(): void {
  const recorder = useRecorderStore.getState();
  if (waitsForUser(recorder)) void recorder.resumeRecording();
  else recorder.pauseRecording();
}
