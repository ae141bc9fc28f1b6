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
  const [followedRun, setFollowedRun] = useState<{
    routineId: string;
    runId: string;
    until: number;
  }>();
  const runs = useLoaded(openId, () => assistantApi.listRoutineRuns(openId!));
  const { replace } = runs;

  const poll = useCallback(async () => {
    const { routineId, runId, until } = followedRun!;
    const items = await assistantApi.listRoutineRuns(routineId).catch(() => []);
    const run = items.find(({ run_id }) => run_id === runId);
    if (run && routineId === openId) replace(items);
    const isOver = run && !isInProgress(run);
    if (!isOver && Date.now() < until) return;
    setFollowedRun(undefined);
    await useAssistantStore.getState().loadRoutines(true);
  }, [followedRun, openId, replace]);
  usePolling((polls) => followedRun && (polls === 0 ? 1000 : 2000), poll);

  return {
    openId,
    runs,
    isFollowing: followedRun !== undefined,
    toggle: (routineId: string) => setOpenId(routineId === openId ? undefined : routineId),
    /** Opens the history of a routine that has just been started, and polls its new run. */
    follow(routineId: string, { run_id }: RoutineRun): void {
      setOpenId(routineId);
      setFollowedRun({ routineId, runId: run_id, until: Date.now() + maxPollingMs });
    },
  };
}

export type RoutineRuns = ReturnType<typeof useRoutineRuns>['runs'];
