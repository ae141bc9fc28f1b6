import { appRoutes } from '#app/paths.ts';
import type { WorkspaceMode } from './WorkspaceModeSwitch.tsx';

const isWithin = (path: string, parent: string): boolean => `${path}/`.startsWith(`${parent}/`);

/** The side of the workspace that a page belongs to. Others, such as the settings, belong to neither. */
export function workspaceModeOf(path: string): WorkspaceMode | undefined {
  if (path === appRoutes.record || path === appRoutes.timeline || path.startsWith('/moments/'))
    return 'record';
  if (isWithin(path, appRoutes.assistantSettings)) return undefined;
  return isWithin(path, appRoutes.chat) || isWithin(path, appRoutes.projects) ? 'work' : undefined;
}
