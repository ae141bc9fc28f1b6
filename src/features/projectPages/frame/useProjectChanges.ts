import { projectErrorKey } from '#features/projects/failures.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { type ConfirmOptions, useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface Change {
  work: () => Promise<unknown>;
  /** The message after the change has succeeded. */
  done?: TextKey;
  /** The message for errors that have no message of their own. */
  failed?: TextKey | ((failure: unknown) => TextKey);
}

/** Returns functions that change a project. Only one change runs at a time, and a toast shows its result. */
export function useProjectChanges() {
  const { t } = useTranslation();
  const show = useToast();
  const { saving, save } = useSaving();
  const [confirm, dialog] = useConfirm();

  async function change({ work, done, failed }: Change): Promise<boolean> {
    const isDone = await save(work, (failure) => {
      const key = typeof failed === 'function' ? failed(failure) : failed;
      return t(projectErrorKey(failure, key));
    });
    if (isDone && done) show(t(done), 'success');
    return isDone;
  }

  /** Asks the user to confirm the change first. The dialog stays open until the change has succeeded. */
  const changeIfSure = (question: Omit<ConfirmOptions, 'action'>, wanted: Change) =>
    confirm({
      danger: true,
      ...question,
      async action() {
        if (!(await change(wanted))) throw new Error('Nothing was changed');
      },
    });

  return { saving, change, changeIfSure, confirm, dialog };
}
