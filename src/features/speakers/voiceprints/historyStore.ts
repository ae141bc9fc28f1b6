import { backoffDelay } from '#base/backoffDelay.ts';
import { abortableDelay } from '#base/abortable.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { voiceprintApi } from './api.ts';
import type { VoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';

const lastStages = ['completed', 'completed_with_errors', 'failed', 'superseded'];

interface VoiceprintHistoryState {
  /** Ids of those that the user may want to hear of, the newest first. */
  order: string[];
  /** What is known of each, by its id. */
  tasks: Partial<Record<string, VoiceprintHistoryReconciliation>>;
}

/** How the service looks at earlier recordings again after voiceprints have changed. */
export const useVoiceprintHistoryStore = createSessionStore(
  (): VoiceprintHistoryState => ({ order: [], tasks: {} }),
  (set, get) => {
    /** Ends with the session too, which forgets the tasks. */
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
      /** Follows one to its end, unless that is done already. */
      track(task: VoiceprintHistoryReconciliation): void {
        const { reconciliation_id: id } = task;
        const { order, tasks } = get();
        if (tasks[id]) return;
        set({ order: [id, ...order], tasks: { ...tasks, [id]: task } });
        void pollVoiceprintHistoryReconciliation(id);
      },

      /** The user has heard enough of it. */
      dismiss: (id: string): void =>
        set(({ order }) => ({ order: order.filter((each) => each !== id) })),
    };
  },
);

/** To be called with whatever a change of voiceprints answers about earlier recordings. */
export function trackVoiceprintHistory(task?: VoiceprintHistoryReconciliation): void {
  if (task) useVoiceprintHistoryStore.getState().track(task);
}
