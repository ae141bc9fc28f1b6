import { useSyncExternalStore } from 'react';
import { followThrottledRecorder, seenRecorder } from './seenRecorder.ts';
import type { RecorderState } from './state.ts';

/** As `useRecorderStore`, for what changes all the time and is only looked at. */
export const useThrottledRecorder = <Part>(select: (recorder: RecorderState) => Part): Part =>
  useSyncExternalStore(followThrottledRecorder, () => select(seenRecorder()));
