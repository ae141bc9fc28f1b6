import { isRecordingUnderWay } from './phase.ts';
import { useRecorderStore } from './recorderStore.ts';

/** Returns the id of the moment that is being recorded on this page. */
export const recordingMomentId = (recorder = useRecorderStore.getState()): number | undefined =>
  isRecordingUnderWay(recorder) ? recorder.activeMomentId : undefined;
