import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

/** Tells what a project is called now. What was noted of it counts only for one that the user is no longer in. */
export function useProjectNames(): (noted: ProjectReference) => string {
  const projects = useProjectStore((store) => store.projects);
  return ({ id, name }) => projects[id]?.name ?? name;
}
