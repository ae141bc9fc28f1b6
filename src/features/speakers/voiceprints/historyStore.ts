import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { VoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { voiceprintApi } from './api.ts';

const lastStages = ['completed', 'completed_with_errors', 'failed', 'superseded'];

interface VoiceprintHistoryState {
  /** Ids of the tasks to show, newest first. */
  order: string[];
  /** Last known state of each task, by its id. */
  tasks: Partial<Record<string, VoiceprintHistoryReconciliation>>;
}

/** Stores the tasks in which the service examines earlier recordings again, because voiceprints have changed. */
export const useVoiceprintHistoryStore = createSessionStore(
  (): VoiceprintHistoryState => ({ order: [], tasks: {} }),
  (set, get) => {
    /** Whether the task is still running. Also false after the end of the session, because the store is empty. */
    const isUnderWay = (id: string): boolean => {
      const task = get().tasks[id];
      return task !== undefined && !lastStages.includes(task.stage);
    };

    const forget = (id: string): void =>
      set(({ order, tasks: { [id]: _gone, ...tasks } }) => ({
        order: order.filter((each) => each !== id),
        tasks,
      }));

    const pollVoiceprintHistoryReconciliation = singleFlight(
      async (id: string): Promise<void> => {
        let failures = 0;
        while (isUnderWay(id)) {
          await abortableDelay(backoffDelay(failures, 2000));
          if (!isUnderWay(id)) return;
          try {
            const task = await voiceprintApi.getVoiceprintHistoryReconciliation(id);
            set(({ tasks }) => ({ tasks: { ...tasks, [id]: task } }));
            failures = 0;
          } catch (failure) {
            if (isNotFoundError(failure)) forget(id);
            failures += 1;
          }
        }
      },
      (id) => id,
    );

    return {
      /** Follows a task to its end. Does nothing if the task is already known. */
      track(task: VoiceprintHistoryReconciliation): void {
        const { reconciliation_id: id } = task;
        const { order, tasks } = get();
        if (tasks[id]) return;
        set({ order: [id, ...order], tasks: { ...tasks, [id]: task } });
        void pollVoiceprintHistoryReconciliation(id);
      },

      /** Hides a task after the user has closed its notice. */
      dismiss: (id: string): void =>
        set(({ order }) => ({ order: order.filter((each) => each !== id) })),
    };
  },
);

/** Follows the task in which the service updates earlier recordings. Call this after every change of voiceprints. */
export function trackVoiceprintHistory(task?: VoiceprintHistoryReconciliation): void {
  if (task) useVoiceprintHistoryStore.getState().track(task);
}
