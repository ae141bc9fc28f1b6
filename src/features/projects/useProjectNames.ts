import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

/**
 * Returns a function for the current name of a project. If the user is no longer a member, the function returns the
 * stored name.
 */
export function useProjectNames(): (noted: ProjectReference) => string {
  const projects = useProjectStore((store) => store.projects);
  return ({ id, name }) => projects[id]?.name ?? name;
}
