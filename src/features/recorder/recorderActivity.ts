import type { RecorderState } from './state.ts';

/** Whether a recording runs, or is about to. */
export const isCapturing = ({ recording, starting }: RecorderState): boolean =>
  recording || starting;

/** Whether a recording has begun that has not ended yet. */
export const isRecordingUnderWay = (recorder: RecorderState): boolean =>
  isCapturing(recorder) || recorder.stopping;

/** Whether the recorder still holds something that would be lost if the page went away now. */
export const isRecorderBusy = (recorder: RecorderState): boolean =>
  isRecordingUnderWay(recorder) || recorder.saving || recorder.localCommitPending;

/** Whether leaving the page would lose audio. What is only being sent goes on by itself at the next visit. */
export const shouldWarnBeforeRecordingUnload = ({
  recording,
  stopping,
  localCommitPending,
}: RecorderState): boolean => recording || stopping || localCommitPending;
