import { useEffect, useMemo, useSyncExternalStore } from 'react';
import {
  keepLocalMoments,
  locallyRecordedMomentIds,
  onLocalMomentsChange,
} from '#features/recording/lifecycle/localMarks.ts';

/** The moments that this device has recorded, among them those that its recorder has at hand. */
export function useLocalMoments(
  recorded: readonly (number | undefined)[],
  userId?: number,
): ReadonlySet<number> {
  const ids = recorded.filter((id) => id !== undefined).join();
  const remembered = useSyncExternalStore(onLocalMomentsChange, () =>
    locallyRecordedMomentIds(userId).join(),
  );
  const all = useMemo(
    () => new Set(`${remembered},${ids}`.split(',').filter(Boolean).map(Number)),
    [ids, remembered],
  );
  useEffect(() => keepLocalMoments(userId, [...all]), [all, userId]);
  return all;
}
