import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** The moment that the recorder holds. It must not be deleted. */
export const recordingMomentId = (recorder = useRecorderStore.getState()): number | undefined =>
  isRecordingUnderWay(recorder) ? recorder.activeMomentId : undefined;
