import { useProjectStore } from './projectStore.ts';
import type { ProjectRecord } from './records.ts';

/** Keeps what has changed of a project wherever it is shown. */
export function patchProject(projectId: string, change: Partial<ProjectRecord>): void {
  const { projects, upsertProject } = useProjectStore.getState();
  const project = projects[projectId];
  if (project) upsertProject({ ...project, ...change });
}
