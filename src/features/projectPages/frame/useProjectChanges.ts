import { projectErrorKey } from '#features/projects/failures.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { type ConfirmOptions, useConfirm } from '#ui/sheet/useConfirm.tsx';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface Change {
  work: () => Promise<unknown>;
  /** The message after the change has succeeded. */
  done?: TextKey;
  /** The message for errors that have no message of their own. */
  failed?: TextKey | ((failure: unknown) => TextKey);
}

/**
 * Returns functions that change a project, and show the result in a toast. While `saving` is set, `change` does nothing.
 * `changeIfSure` always works, because its dialog allows only one change at a time.
 */
export function useProjectChanges() {
  const { t } = useTranslation();
  const show = useToast();
  const { saving, save } = useSaving();
  const { save: saveConfirmed } = useSaving();
  const [confirm, dialog] = useConfirm();

  async function make({ work, done, failed }: Change, saveWork: Save): Promise<boolean> {
    const isDone = await saveWork(work, (failure) => {
      const key = typeof failed === 'function' ? failed(failure) : failed;
      return t(projectErrorKey(failure, key));
    });
    if (isDone && done) show(t(done), 'success');
    return isDone;
  }

  /** Asks the user to confirm the change first. The dialog stays open until the change has succeeded. */
  const changeIfSure = (question: Omit<ConfirmOptions, 'action'>, newChange: Change) =>
    confirm({
      danger: true,
      ...question,
      async action() {
        if (!(await make(newChange, saveConfirmed))) throw new Error('Nothing was changed');
      },
    });

  return {
    saving,
    change: (newChange: Change) => make(newChange, save),
    changeIfSure,
    confirm,
    dialog,
  };
}
