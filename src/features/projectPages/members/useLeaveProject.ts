/*
 * Takes a member through leaving a project: a question by way of changeIfSure, the call that ends
 * the membership, and then the clearing of what this app holds for the project. A declined
 * question ends the function early, so the page, the folder and the project stay as they were.
 */
import { useNavigate } from 'react-router';
import { projectApi } from '#features/projects/api.ts';
import { unbindProjectFolder } from '#features/projects/device/binding.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { forgetProject } from '../frame/forgetProject.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';

/** Returns a function that asks a member whether they want to leave the project, and then ends their membership. */
export function useLeaveProject(
  { project_id, name }: ProjectRecord,
  changeIfSure: ReturnType<typeof useProjectChanges>['changeIfSure'],
) {
  const { t } = useTranslation();
  const navigate = useNavigate();

  return async function leave(): Promise<void> {
    const hasLeft = await changeIfSure(
      {
        title: t('projects.members.leaveTitle', { name }),
        description: t('projects.members.leaveDescription'),
        confirmLabel: t('projects.members.leave'),
      },
      {
        async work() {
          // The folder is unbound after the membership has ended, so a call that throws here
          // leaves the folder bound.
          await unlessGone(projectApi.leaveProject(project_id));
          await unbindProjectFolder(project_id);
        },
        done: 'projects.members.left',
      },
    );
    if (!hasLeft) return;
    // Replaces the history entry, so that Back doesn't return to the project's page.
    void navigate(appRoutes.projects, { replace: true });
    forgetProject(project_id);
  };
}
