import { useCallback } from 'react';
import type { ProfileGoalStatePatch } from '#features/profile/profileCalls.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeFailure } from '#features/profile/useChangeFailure.ts';
import { t } from '#texts/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUndoToast } from '#ui/toast/useUndoToast.ts';

export type ChangeGoalState = (goalId: string, patch: ProfileGoalStatePatch) => Promise<boolean>;

/** Changes the state of a goal and tells whether it was saved. A new status can be taken back. */
export function useGoalStateFeedback(): ChangeGoalState {
  const show = useToast();
  const showUndoable = useUndoToast();
  const tellFailure = useChangeFailure();
  return useCallback(
    async (goalId, patch) => {
      const isSameSession = sessionGuard();
      const store = useProfileStore.getState;
      const goalNow = () => store().profile?.goals.find(({ goal_id }) => goal_id === goalId);
      const isBusy = () => store().updatingGoalIds.includes(goalId);
      const reportFailure = () => tellFailure(t('common.saveFailed'));
      const feedback = () => {
        const { title = '', status = 'active' } = goalNow() ?? {};
        return t('profile.goalStateFeedback', { title, status: t(`labels.goalStatus.${status}`) });
      };

      const before = goalNow();
      if (!before || isBusy()) return false;
      const isSaved = await store().updateGoalState(goalId, patch);
      if (!isSameSession()) return false;
      if (!isSaved) {
        reportFailure();
        return false;
      }
      const changed = goalNow();

      async function undo() {
        const isUndone = await store().updateGoalState(goalId, {
          status: before!.status ?? 'active',
        });
        if (!isSameSession()) return;
        if (isUndone) show(feedback(), 'success');
        else if (store().goalActionError !== undefined) reportFailure();
      }

      if (patch.status && changed?.status === patch.status)
        showUndoable(feedback(), {
          isLast: () => goalNow() !== undefined && goalNow()?.etag === changed.etag && !isBusy(),
          outdated: t('profile.goalUndoChanged'),
          undo,
        });
      return true;
    },
    [show, showUndoable, tellFailure],
  );
}
