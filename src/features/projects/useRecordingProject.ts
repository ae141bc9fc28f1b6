import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { isProjectGone } from './failures.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';
import { useProjectNames } from './useProjectNames.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** The project that the current recording is made for, which others may rename or delete meanwhile. */
export function useRecordingProject(): ProjectReference | undefined {
  const nameOf = useProjectNames();
  const project = useWorkspaceMeetingStore(
    ({ currentKey, recordings }) => recordings[currentKey ?? '']?.project,
  );
  async function look({ id }: ProjectReference): Promise<void> {
    try {
      await useProjectStore.getState().fetchProject(id);
    } catch (failure) {
      if (isProjectGone(failure)) useWorkspaceMeetingStore.getState().leaveProject(id);
    }
  }
  useRevalidation(async () => project && look(project), { always: true });
  return project && { ...project, name: nameOf(project) };
}
