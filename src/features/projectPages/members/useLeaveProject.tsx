/*
 * Takes a member through leaving a project in two stages. The ids of their recordings are loaded
 * first, because the dialog depends on them: it offers to take them along, or warns if they
 * couldn't be loaded. After the confirmation, the recordings, the membership and the folder
 * binding go in this order, and then the page is left.
 */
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
import { MemberLeavingInfo } from './MemberLeavingInfo.tsx';
import { findMemberRecordings, takeOutRecordings } from './memberRecordings.ts';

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
    // findMemberRecordings resolves to an object even if loading fails, so a missing result comes
    // from findAlone, and no question is asked.
    const found = await findAlone(() => findMemberRecordings(project_id, String(userId)));
    if (!found) return;
    const { ids: own = [] } = found;
    // A plain variable is enough, because it's read only when work runs. It starts as false for
    // each question.
    let takesAlong = false;
    const question = {
      title: t('projects.members.leaveTitle', { name }),
      description: (
        <MemberLeavingInfo
          description={t('projects.members.leaveDescription')}
          warning={found.ids ? undefined : t('projects.members.recordingsStay')}
          takeAlong={
            own.length > 0
              ? t('projects.members.leaveWithRecordings', { count: own.length })
              : undefined
          }
          onTakeAlong={(isWanted) => void (takesAlong = isWanted)}
        />
      ),
      confirmLabel: t('projects.members.leave'),
    };
    const hasLeft = await changeIfSure(question, {
      async work() {
        // Done while the user is still a member. If it throws, leaveProject isn't called and the
        // membership remains.
        if (takesAlong) await takeOutRecordings({ id: project_id, name }, own);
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
