import { isRecordingUnderWay } from '#features/recording/recorderActivity.ts';
import { useRecorderStore } from '#features/recording/recorderStore.ts';

/** The moment that the recorder holds. It must not be deleted. */
export const recordingMomentId = (recorder = useRecorderStore.getState()): number | undefined =>
  isRecordingUnderWay(recorder) ? recorder.activeMomentId : undefined;
