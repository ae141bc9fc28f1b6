import { useNavigate } from 'react-router';
import { inParts } from '#base/inParts.ts';
import { projectApi } from '#features/projects/api.ts';
import { unbindProjectFolder } from '#features/projects/device/binding.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { unlessGone } from '../frame/unlessGone.ts';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';

const mostAtOnce = 50;

/** The recording that is being made for the project now. */
function runningIn(projectId: string): number[] {
  const { recordings, currentKey = '' } = useWorkspaceMeetingStore.getState();
  const { project, phase, momentId } = recordings[currentKey] ?? {};
  const isRunning = project?.id === projectId && phase !== 'ended';
  return isRunning && momentId !== undefined ? [momentId] : [];
}

/** Lets a member leave the project, with what they have recorded for it or without. */
export function useLeaveProject(
  { project_id, name }: ProjectRecord,
  changeIfSure: ReturnType<typeof useProjectChanges>['changeIfSure'],
) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const userId = accessTokenUserId();
  const [finding, findAlone] = useOneAtATime();

  async function findOwn(): Promise<number[]> {
    const moments = await collectAllPages((token) =>
      projectApi.listProjectMoments(project_id, token),
    );
    const isOwn = ({ linked_by }: (typeof moments)[number]) =>
      linked_by?.user_id === String(userId);
    return moments.filter(isOwn).map(({ moment_id }) => moment_id);
  }

  async function leave(): Promise<void> {
    // Who cannot be told of their recordings may leave all the same.
    const own = await findAlone(() => findOwn().catch(() => []));
    if (!own) return;
    let takesAlong = false;
    const question = {
      title: t('projects.members.leaveTitle', { name }),
      description: (
        <div className="grid gap-3">
          {t('projects.members.leaveDescription')}
          {own.length > 0 && (
            <Checkbox onChange={(isChecked) => void (takesAlong = isChecked)}>
              {t('projects.members.leaveWithRecordings', { count: own.length })}
            </Checkbox>
          )}
        </div>
      ),
      confirmLabel: t('projects.members.leave'),
    };
    const hasLeft = await changeIfSure(question, {
      async work() {
        // What is said from now on is no longer said for the project.
        const taken = new Set([...runningIn(project_id), ...(takesAlong ? own : [])]);
        for (const ids of inParts([...taken], mostAtOnce))
          await unlessGone(projectApi.unlinkProjectMoments(project_id, ids));
        await unlessGone(projectApi.leaveProject(project_id));
        await unbindProjectFolder(project_id);
      },
      done: 'projects.members.left',
    });
    if (!hasLeft) return;
    if (userId !== undefined) recordingProjects(userId).forgetProject(project_id);
    useWorkspaceMeetingStore.getState().leaveProject(project_id);
    void navigate(appRoutes.projects, { replace: true });
    useProjectStore.getState().removeProject(project_id);
  }

  return { finding, leave };
}
