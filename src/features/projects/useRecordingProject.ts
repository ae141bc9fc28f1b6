import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { isProjectGone } from './failures.ts';
import { useProjectStore } from './projectStore.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import type { ProjectReference } from './records.ts';
import { useProjectNames } from './useProjectNames.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** The project that the current recording is made for, which others may rename or delete meanwhile. */
export function useRecordingProject(): ProjectReference | undefined {
  const nameOf = useProjectNames();
  const project = useWorkspaceMeetingStore(
    ({ currentKey, recordings }) => recordings[currentKey ?? '']?.project,
  );
  async function look(shown: ProjectReference): Promise<void> {
    try {
      await useProjectStore.getState().fetchProject(shown.id);
    } catch (failure) {
      if (!isProjectGone(failure)) return;
      const { currentKey = '', recordings, leaveProject } = useWorkspaceMeetingStore.getState();
      leaveProject(shown.id);
      // Another recording may run by now, or its user may have left the project themselves.
      const { project: left, momentId } = recordings[currentKey] ?? {};
      // Whoever records would believe that the others find it there.
      if (left?.id === shown.id && momentId !== undefined)
        useRecordingLinkFailures.getState().refuse({ project: shown, momentId });
    }
  }
  const shown = project && { ...project, name: nameOf(project) };
  useRevalidation(async () => shown && look(shown), { always: true });
  return shown;
}
