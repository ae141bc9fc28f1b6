import { useState } from 'react';
import { useLocation } from 'react-router';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { returnToRecording } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { choosePendingMeeting } from '../frame/choosePendingMeeting.ts';
import { type WorkspaceMode, workspaceModeOf } from './workspaceMode.ts';

/** Returns the side of the workspace that was open last, and the last path on the assistant's side. */
function useSidebarWorkspaceMode(): { mode: WorkspaceMode; assistantPath: string } {
  const { pathname, search } = useLocation();
  const [last, remember] = useState({
    mode: 'record' as WorkspaceMode,
    assistantPath: appRoutes.chat as string,
  });
  const mode = workspaceModeOf(pathname) ?? last.mode;
  const assistantPath =
    workspaceModeOf(pathname) === 'work' ? pathname + search : last.assistantPath;
  if (mode !== last.mode || assistantPath !== last.assistantPath) remember({ mode, assistantPath });
  return { mode, assistantPath };
}

export type WorkspaceSides = ReturnType<typeof useWorkspaceSides>;

/**
 * Returns the open side of the workspace as `mode`, and a function that switches to the other side. The mode "work" is
 * the assistant's side.
 */
export function useWorkspaceSides() {
  const { pathname, search } = useLocation();
  const scope = useCommandScope();
  const { mode, assistantPath } = useSidebarWorkspaceMode();
  const recording = useRecorderStore(isRecording);
  return {
    mode,
    recording,
    /** Opens a side. The assistant's side also receives the open moment or the running recording. */
    choose(mode: WorkspaceMode) {
      if (mode === 'work') {
        scope.goToTab(choosePendingMeeting(pathname, search, assistantPath));
        return;
      }
      if (scope.capturing) returnToRecording.run(scope);
      else scope.goToTab(appRoutes.record);
    },
  };
}
