import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** Returns the id of the moment that is being recorded on this page. It must not be deleted. */
export const recordingMomentId = (recorder = useRecorderStore.getState()): number | undefined =>
  isRecordingUnderWay(recorder) ? recorder.activeMomentId : undefined;
