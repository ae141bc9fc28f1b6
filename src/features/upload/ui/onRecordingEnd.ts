import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';

/** Calls back when the next recording has ended, but not after a start that failed. Gives what cancels it. */
export function onRecordingEnd(callback: () => void): () => void {
  let [hasBegun, wasRecording] = [false, false];
  const forget = useRecorderStore.subscribe((recorder) => {
    wasRecording ||= recorder.recording;
    if (isRecordingUnderWay(recorder)) {
      hasBegun = true;
    } else if (hasBegun) {
      forget();
      if (wasRecording) callback();
    }
  });
  return forget;
}
