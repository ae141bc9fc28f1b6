import type { RecorderState } from './state.ts';

type Recorder = Pick<RecorderState, 'phase'>;

/** Whether a recording is running or paused. */
export const isRecording = ({ phase }: Recorder): boolean =>
  phase === 'recording' || phase === 'paused';

export const isPaused = ({ phase }: Recorder): boolean => phase === 'paused';

/** Whether a recording has begun and isn't being saved yet. */
export const hasSound = ({ phase }: Recorder): boolean => phase !== 'idle' && phase !== 'starting';

/** Whether a recording is starting, running or paused. */
export const isCapturing = (recorder: Recorder): boolean =>
  recorder.phase === 'starting' || isRecording(recorder);

/** Whether a recording is under way, from its start until its last sound. */
export const isRecordingUnderWay = ({ phase }: Recorder): boolean => phase !== 'idle';

/** Whether the recorder still has work that would be lost if the page were closed now. */
export const isRecorderBusy = (recorder: RecorderState): boolean =>
  isRecordingUnderWay(recorder) || recorder.saving || recorder.localCommitPending;

/** Whether closing the page would lose sound. An upload doesn't count, because it continues at the next visit. */
export const shouldWarnBeforeRecordingUnload = (recorder: RecorderState): boolean =>
  hasSound(recorder) || recorder.localCommitPending;
