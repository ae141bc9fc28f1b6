import { useEffect, useEffectEvent, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { RoutineRun } from '../records.ts';
import { isInProgress } from './useRoutines.ts';

const followedAtMost = 120_000;

/** The runs of the routine whose history is open, and the one in progress followed to its end. */
export function useRoutineRuns(started?: { routineId: string; run: RoutineRun }) {
  const [openId, setOpenId] = useState<string>();
  const [followed, setFollowed] = useState<typeof started>();
  const [known, setKnown] = useState(started);
  if (started !== known) {
    setKnown(started);
    setOpenId(started?.routineId);
    setFollowed(started && isInProgress(started.run) ? started : undefined);
  }
  const runs = useLoaded(openId, () => assistantApi.listRoutineRuns(openId!));

  // The history may have been open before.
  const showStarted = useEffectEvent(() => started && void runs.reload());
  useEffect(() => {
    showStarted();
  }, [started]);

  const show = useEffectEvent((routineId: string, items: RoutineRun[]) => {
    if (routineId === openId) runs.replace(items);
  });
  useEffect(() => {
    if (!followed) return undefined;
    const leaving = new AbortController();
    void followRun(followed, show, leaving.signal).then(
      () => {
        setFollowed(undefined);
        useAssistantStore
          .getState()
          .loadRoutines(true)
          .catch(() => undefined);
      },
      () => undefined,
    );
    return () => leaving.abort();
  }, [followed]);

  return {
    openId,
    runs,
    isFollowing: followed !== undefined,
    toggle: (routineId: string) => setOpenId(routineId === openId ? undefined : routineId),
  };
}

export type RoutineRuns = ReturnType<typeof useRoutineRuns>['runs'];

async function followRun(
  { routineId, run }: { routineId: string; run: RoutineRun },
  onRuns: (routineId: string, runs: RoutineRun[]) => void,
  signal: AbortSignal,
): Promise<void> {
  const deadline = Date.now() + followedAtMost;
  for (let delay = 1000; Date.now() < deadline; delay = 2000) {
    await abortableDelay(delay, signal);
    const runs = await assistantApi.listRoutineRuns(routineId).catch(() => []);
    signal.throwIfAborted();
    const found = runs.find(({ run_id }) => run_id === run.run_id);
    if (found) onRuns(routineId, runs);
    if (found && !isInProgress(found)) return;
  }
}
