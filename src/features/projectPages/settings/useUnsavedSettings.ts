import { useProjectStore } from '#features/projects/projectStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useLeaveQuestion } from '#ui/page/useLeaveQuestion.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';

interface UnsavedSettings {
  projectId: string;
  /** Whether leaving the page now would discard changes. */
  isUnsaved: boolean;
  /** The texts that the user has changed. */
  changedTexts: string;
  confirm: Confirm;
}

/**
 * Asks before the user leaves the page with unsaved settings. Returns the function with which the form must save, so
 * that the user gets their texts back if saving fails after they have left.
 */
export function useUnsavedSettings({
  projectId,
  isUnsaved,
  changedTexts,
  confirm,
}: UnsavedSettings) {
  const { t } = useTranslation();
  const { submit, discard } = useUnsavedText(changedTexts);
  useUnloadWarning(isUnsaved);
  useLeaveQuestion(
    (there, here) =>
      isUnsaved &&
      // Don't ask after the project was deleted, because its settings can't be saved any more.
      useProjectStore.getState().projects[projectId] !== undefined &&
      (here.pathname !== there.pathname || here.search !== there.search),
    async () => {
      const mayLeave = await confirm({
        title: t('projects.polish.unsavedTitle'),
        description: t('projects.polish.unsavedDescription'),
        confirmLabel: t('projects.polish.discard'),
        danger: true,
      });
      if (mayLeave) discard();
      return mayLeave;
    },
  );
  return submit;
}
