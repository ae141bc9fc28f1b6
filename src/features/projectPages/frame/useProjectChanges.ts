import { projectErrorKey } from '#features/projects/failures.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { type ConfirmOptions, useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface Change {
  work: () => Promise<unknown>;
  /** What to say when it is done. */
  done?: TextKey;
  /** What to say of a failure of which nothing closer is known. */
  failed?: TextKey | ((failure: unknown) => TextKey);
}

/** For whatever changes a project: one change at a time, and a word about how it went. */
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

  /** Asks before it changes anything. The question stays until it is done. */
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
