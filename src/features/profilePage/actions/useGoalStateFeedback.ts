/*
 * Wraps the store's goal update with toasts. A change runs only if the goal exists and isn't
 * already being changed. After a new status, the user is offered an undo that sends the earlier
 * status as another update.
 */
import { useCallback } from 'react';
import type { ProfileGoalStatePatch } from '#features/profile/profileCalls.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeFailure } from '#features/profile/useChangeFailure.ts';
import { t } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUndoToast } from '#ui/toast/useUndoToast.ts';

export type ChangeGoalState = (goalId: string, patch: ProfileGoalStatePatch) => Promise<boolean>;

/** Returns a function that changes the state of a goal. A toast shows an error, or lets the user undo a new status. */
export function useGoalStateFeedback(): ChangeGoalState {
  const show = useToast();
  const showUndoable = useUndoToast();
  const showFailure = useChangeFailure();
  return useCallback(
    async (goalId, patch) => {
      // The function is kept, not its result. Each `store()` call after an `await` then reads the
      // current state instead of an old snapshot.
      const store = useProfileStore.getState;
      /** Returns the goal, or undefined if it has been deleted or is being changed. */
      function current() {
        const { profile, savingIds } = store();
        if (savingIds.includes(goalId)) return undefined;
        return profile?.goals.find(({ goal_id }) => goal_id === goalId);
      }
      async function change(to: ProfileGoalStatePatch): Promise<boolean> {
        const isSaved = await store().updateGoalState(goalId, to);
        if (!isSaved) showFailure(t('common.saveFailed'));
        return isSaved;
      }
      const feedback = () => {
        const { title = '', status = 'active' } = current() ?? {};
        return t('profile.goalStateFeedback', { title, status: t(`labels.goalStatus.${status}`) });
      };

      // The goal as it was before the change. Undo takes its status from here: after active to
      // paused, it sends "active".
      const before = current();
      if (!before) return false;
      if (!(await change(patch))) return false;
      // A patch without a status offers no undo. Neither does a goal that has meanwhile
      // disappeared, is being changed again or has another status.
      if (patch.status && current()?.status === patch.status)
        showUndoable(feedback(), {
          current,
          outdated: t('profile.goalUndoChanged'),
          async undo() {
            // Uses the inner `change`, so an undo gives plain feedback and no further undo.
            if (await change({ status: before.status ?? 'active' })) show(feedback(), 'success');
          },
        });
      return true;
    },
    [show, showUndoable, showFailure],
  );
}
