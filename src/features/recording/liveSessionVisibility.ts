import { hasSound } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';

/** The width of the recording home from which the chat stands beside it, in pixels. */
export const HOME_SPLIT_MIN_WIDTH = 1040;

/** Whether the live view of the running recording covers the recording home. */
export const isLiveSessionVisible = (
  recorder: Pick<RecorderState, 'phase' | 'minimized'>,
  mobile: boolean,
): boolean => hasSound(recorder) && !(mobile && recorder.minimized);
