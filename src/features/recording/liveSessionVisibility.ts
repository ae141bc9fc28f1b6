import { hasSound } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';

/** The width in pixels from which the record page shows the chat beside the recording. */
export const HOME_SPLIT_MIN_WIDTH = 1040;

/** Whether the live view of the running recording covers the record page. */
export const isLiveSessionVisible = (
  recorder: Pick<RecorderState, 'phase' | 'minimized'>,
  mobile: boolean,
): boolean => hasSound(recorder) && !(mobile && recorder.minimized);
