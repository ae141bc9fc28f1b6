import { useProjectStore } from './projectStore.ts';
import type { ProjectRecord } from './records.ts';

/** Changes some fields of a project in the store. */
export function patchProject(projectId: string, change: Partial<ProjectRecord>): void {
  const { projects, upsertProject } = useProjectStore.getState();
  const project = projects[projectId];
  if (project) upsertProject({ ...project, ...change });
}
