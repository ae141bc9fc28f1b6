/*
 * Asks for confirmation, takes one moment out of a project and reports the result in a toast. The
 * hook returns the function together with the dialog element, which the caller has to render for
 * the question to appear.
 */
import type { ReactElement } from 'react';
import { isProjectGone } from '#features/projects/failures.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

type RemoveFromProject = (project: ProjectReference) => Promise<void>;

/** Returns a function that removes the user's own moment from a project after a confirmation. */
export function useRemoveFromProject(
  momentId: number,
): [removeFromProject: RemoveFromProject, dialog: ReactElement] {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const [confirm, dialog] = useConfirm();

  async function removeFromProject(project: ProjectReference): Promise<void> {
    const { name } = project;
    const isRemoved = await confirm({
      title: t('detail.takeOut.title', { name }),
      description: t('detail.takeOut.description'),
      confirmLabel: t('detail.takeOut.confirm'),
      danger: true,
      // Resolves if the request succeeded or if `isProjectGone` accepts the failure, since the
      // moment is then out of the project either way.
      async action() {
        try {
          await projectRecordingsApi.takeFromProject(project, [momentId]);
        } catch (failure) {
          // Ignore the error if somebody else has already removed the moment, or the project was deleted.
          if (isProjectGone(failure)) return;
          report(failure, { fallback: t('detail.takeOut.failed', { name }) });
          // Reporting alone would let the action resolve as if the moment had been removed.
          // Throwing again passes the failure on to `confirm`.
          throw failure;
        }
      },
    });
    if (isRemoved) show(t('detail.takeOut.done', { name }), 'success');
  }
  return [removeFromProject, dialog];
}
