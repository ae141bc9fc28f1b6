import { useCallback, useState } from 'react';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { RoutineRun } from '../records.ts';
import { isInProgress } from './useRoutines.ts';

const maxPollingMs = 120_000;

/**
 * Loads the runs of the routine whose history is open, and polls a run that the user has started until it has ended.
 */
export function useRoutineRuns() {
  const [openId, setOpenId] = useState<string>();
  const [followed, setFollowed] = useState<{ routineId: string; runId: string; until: number }>();
  const runs = useLoaded(openId, () => assistantApi.listRoutineRuns(openId!));
  const { replace } = runs;

  const poll = useCallback(async () => {
    const { routineId, runId, until } = followed!;
    const items = await assistantApi.listRoutineRuns(routineId).catch(() => []);
    const run = items.find(({ run_id }) => run_id === runId);
    if (run && routineId === openId) replace(items);
    const isOver = run && !isInProgress(run);
    if (!isOver && Date.now() < until) return;
    setFollowed(undefined);
    await useAssistantStore.getState().loadRoutines(true);
  }, [followed, openId, replace]);
  usePolling((polls) => followed && (polls === 0 ? 1000 : 2000), poll);

  return {
    openId,
    runs,
    isFollowing: followed !== undefined,
    toggle: (routineId: string) => setOpenId(routineId === openId ? undefined : routineId),
    /** Opens the history of a routine that has just been started, and polls its new run. */
    follow(routineId: string, { run_id }: RoutineRun): void {
      setOpenId(routineId);
      setFollowed({ routineId, runId: run_id, until: Date.now() + maxPollingMs });
    },
  };
}

export type RoutineRuns = ReturnType<typeof useRoutineRuns>['runs'];
