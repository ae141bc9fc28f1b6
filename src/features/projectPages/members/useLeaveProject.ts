import { useNavigate } from 'react-router';
import { projectApi } from '#features/projects/api.ts';
import { unbindProjectFolder } from '#features/projects/device/binding.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { forgetProject } from '../frame/forgetProject.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';
import { confirmMemberLeaving } from './confirmMemberLeaving.tsx';
import { findMemberRecordings } from './memberRecordings.ts';

/** Lets a member leave the project. The member can choose to remove their own recordings from the project, too. */
export function useLeaveProject(
  { project_id, name }: ProjectRecord,
  changeIfSure: ReturnType<typeof useProjectChanges>['changeIfSure'],
) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const userId = currentUserId();
  const [finding, findAlone] = useOneAtATime();

  async function leave(): Promise<void> {
    const found = await findAlone(() => findMemberRecordings(project_id, String(userId)));
    if (!found) return;
    // `found.ids` is undefined if the recordings could not be loaded. The user can then leave without them.
    const { ids: recordings = [] } = found;
    const hasLeft = await confirmMemberLeaving(changeIfSure, {
      project: { id: project_id, name },
      recordings,
      title: t('projects.members.leaveTitle', { name }),
      description: t('projects.members.leaveDescription'),
      warning: found.ids ? undefined : t('projects.members.recordingsStay'),
      takeAlong: t('projects.members.leaveWithRecordings', { count: recordings.length }),
      confirmLabel: t('projects.members.leave'),
      async leave() {
        await unlessGone(projectApi.leaveProject(project_id));
        await unbindProjectFolder(project_id);
      },
      done: 'projects.members.left',
    });
    if (!hasLeft) return;
    void navigate(appRoutes.projects, { replace: true });
    forgetProject(project_id);
  }

  return { finding, leave };
}
