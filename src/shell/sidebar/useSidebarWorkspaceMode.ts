import { useState } from 'react';
import { useLocation } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { type WorkspaceMode, workspaceModeOf } from './workspaceMode.ts';

/** The side of the workspace that is open, or was open last, and where the user last worked. */
export function useSidebarWorkspaceMode(): { mode: WorkspaceMode; workPath: string } {
  const { pathname, search } = useLocation();
  const [last, remember] = useState({
    mode: 'record' as WorkspaceMode,
    workPath: appRoutes.chat as string,
  });
  const mode = workspaceModeOf(pathname) ?? last.mode;
  const workPath = workspaceModeOf(pathname) === 'work' ? pathname + search : last.workPath;
  if (mode !== last.mode || workPath !== last.workPath) remember({ mode, workPath });
  return { mode, workPath };
}
