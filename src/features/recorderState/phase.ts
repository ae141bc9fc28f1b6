import type { RecorderState } from './state.ts';

type Recorder = Pick<RecorderState, 'phase'>;

/** While paused, too. */
export const isRecording = ({ phase }: Recorder): boolean =>
  phase === 'recording' || phase === 'paused';

export const isPaused = ({ phase }: Recorder): boolean => phase === 'paused';

/** From its first sound until its last. */
export const hasSound = ({ phase }: Recorder): boolean => phase !== 'idle' && phase !== 'starting';

/** Whether a recording runs, or is about to. */
export const isCapturing = (recorder: Recorder): boolean =>
  recorder.phase === 'starting' || isRecording(recorder);

/** Whether a recording has begun that has not ended yet. */
export const isRecordingUnderWay = ({ phase }: Recorder): boolean => phase !== 'idle';

/** Whether the recorder still holds something that would be lost if the page went away now. */
export const isRecorderBusy = (recorder: RecorderState): boolean =>
  isRecordingUnderWay(recorder) || recorder.saving || recorder.localCommitPending;

/** Whether leaving the page would lose audio. What is only being sent goes on by itself at the next visit. */
export const shouldWarnBeforeRecordingUnload = (recorder: RecorderState): boolean =>
  hasSound(recorder) || recorder.localCommitPending;
