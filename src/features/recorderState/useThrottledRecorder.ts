import { useSyncExternalStore } from 'react';
import { followThrottledRecorder, seenRecorder } from './seenRecorder.ts';
import type { RecorderState } from './state.ts';

/**
 * Selects a part of the recorder's state, like `useRecorderStore`, but renders less often. For values that change all
 * the time and are only displayed.
 */
export const useThrottledRecorder = <Part>(select: (recorder: RecorderState) => Part): Part =>
  useSyncExternalStore(followThrottledRecorder, () => select(seenRecorder()));
