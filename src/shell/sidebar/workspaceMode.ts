import { appRoutes, isWithin } from '#routing/paths.ts';

/** The two sides of the workspace: recordings, and work with the assistant. */
export type WorkspaceMode = 'record' | 'work';

/** Returns the side of the workspace that a page belongs to, or undefined for other pages, such as the settings. */
export function workspaceModeOf(path: string): WorkspaceMode | undefined {
  if (path === appRoutes.record || path === appRoutes.timeline || path.startsWith('/moments/'))
    return 'record';
  if (isWithin(path, appRoutes.assistantSettings)) return undefined;
  return isWithin(path, appRoutes.chat) || isWithin(path, appRoutes.projects) ? 'work' : undefined;
}
