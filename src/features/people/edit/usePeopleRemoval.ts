/*
 * Puts a confirmation in front of both deletions and reports a failure with the same text. An edge
 * goes through the `save` and `removeEdge` of the caller, a person directly through the profile
 * store. The caller has to render `confirmDialog` for the question to appear.
 */
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import type { Save } from '#ui/toast/useSaving.ts';

/** Deletes a person or an edge after the user has confirmed. */
export function usePeopleRemoval(
  save: Save,
  removeEdge: (edge: ProfileRelationEdge) => Promise<void>,
) {
  const { t } = useTranslation();
  const [confirm, confirmDialog] = useConfirm();
  const withErrorToast = useChangeWithErrorToast();
  const deletion = { confirmLabel: t('common.delete'), danger: true };
  return {
    confirmDialog,

    // The call inside reaches the parameter `removeEdge` and not this method, because a method's
    // name isn't a variable in its own body.
    async removeEdge(edge: ProfileRelationEdge): Promise<void> {
      const question = {
        title: t('profile.deleteEdge'),
        description: t('profile.deleteEdgeConfirm'),
        ...deletion,
      };
      if (await confirm(question)) await save(() => removeEdge(edge), t('common.deleteFailed'));
    },

    async removePerson({ relation_id, person_name }: ProfileRelation): Promise<void> {
      const question = {
        title: t('profile.deleteRelationConfirm', { name: person_name }),
        description: t('profile.deleteRelationDescription', {
          page: t('settings.recordingRecognition'),
        }),
        ...deletion,
      };
      if (!(await confirm(question))) return;
      // Read only after the answer, so the action comes from the store's state at that time.
      const { deleteRelation } = useProfileStore.getState();
      await withErrorToast(deleteRelation(relation_id), t('common.deleteFailed'));
    },
  };
}
