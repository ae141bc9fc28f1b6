import { useLoaded } from '#ui/status/useLoaded.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { isProjectGone } from './failures.ts';
import { useProjectStore } from './projectStore.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import type { ProjectReference } from './records.ts';
import { useProjectNames } from './useProjectNames.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** Returns the project of the current recording. Reloads the project, because other members may rename or delete it. */
export function useRecordingProject(): ProjectReference | undefined {
  const nameOf = useProjectNames();
  const project = useWorkspaceMeetingStore(
    ({ currentKey, recordings }) => recordings[currentKey ?? '']?.project,
  );
  async function checkProject(shown: ProjectReference): Promise<void> {
    try {
      await useProjectStore.getState().fetchProject(shown.id);
    } catch (failure) {
      if (!isProjectGone(failure)) return;
      const { currentKey = '', recordings, leaveProject } = useWorkspaceMeetingStore.getState();
      leaveProject(shown.id);
      // The current recording may have changed during the request, so check that it belonged to this project.
      const { project: formerProject, momentId } = recordings[currentKey] ?? {};
      // Report this to the user, who still expects the recording to be in the project.
      if (formerProject?.id === shown.id && momentId !== undefined)
        useRecordingLinkFailures.getState().refuse({ project: shown, momentId });
    }
  }
  const shown = project && { ...project, name: nameOf(project) };
  const { reload } = useLoaded(project?.id, () => checkProject(shown!));
  useRevalidation(async () => shown && reload(), { always: true });
  return shown;
}
