import { isRecordingUnderWay } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** The moment that the recorder holds. It must not be deleted. */
export const recordingMomentId = (recorder = useRecorderStore.getState()): number | undefined =>
  isRecordingUnderWay(recorder) ? recorder.activeMomentId : undefined;
