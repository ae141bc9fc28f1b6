import { isProjectGone } from '#features/projects/failures.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** A project as it was last seen, while it is read anew. */
export function useProject(projectId: string) {
  const value = useProjectStore(({ projects }) => projects[projectId]);
  const { error, reload } = useLoaded(projectId, async () => {
    const { fetchProject, removeProject } = useProjectStore.getState();
    try {
      await fetchProject(projectId);
    } catch (failure) {
      if (isProjectGone(failure)) removeProject(projectId);
      throw failure;
    }
  });
  return { value, error, reload, isGone: isProjectGone(error) };
}
