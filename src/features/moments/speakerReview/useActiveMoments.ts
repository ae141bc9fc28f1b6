import { useMemo, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useMomentStore } from '../momentStore.ts';

const maxMoments = 8;

const addMoments = (ids: readonly number[], added: readonly (number | undefined)[]): number[] =>
  [...new Set([...ids, ...added.filter((id) => id !== undefined)])].slice(-maxMoments);

/** Returns the ids of the moments that were recorded or processed last on this page, the newest at the end. */
export function useActiveMoments(): readonly number[] {
  const processed = useMomentStore(
    useShallow(({ summaryJobs }) => Object.keys(summaryJobs).map(Number)),
  );
  const recorded = useRecorderStore(
    // During a recording, its speakers aren't known yet.
    useShallow((recorder) => [
      recorder.lastSavedMomentId,
      isRecordingUnderWay(recorder) ? undefined : recorder.activeMomentId,
    ]),
  );
  const active = useMemo(() => [...processed, ...recorded], [processed, recorded]);
  const [latest, setLatest] = useState(() => ({ active, ids: addMoments([], active) }));
  if (latest.active !== active) setLatest({ active, ids: addMoments(latest.ids, active) });
  return latest.ids;
}
