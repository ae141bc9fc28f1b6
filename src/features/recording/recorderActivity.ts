import type { RecorderState } from './core/state.ts';

/** Whether a recording runs, or is about to. */
export const isCapturing = ({ recording, starting }: RecorderState): boolean =>
  recording || starting;

/** Whether a recording has begun that has not ended yet. */
export const isRecordingUnderWay = (recorder: RecorderState): boolean =>
  isCapturing(recorder) || recorder.stopping;

/** Whether the recorder still holds something that would be lost if the page went away now. */
export const isRecorderBusy = (recorder: RecorderState): boolean =>
  isRecordingUnderWay(recorder) || recorder.saving || recorder.localCommitPending;
