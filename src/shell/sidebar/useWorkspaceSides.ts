import { useLocation } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTabNavigation } from '#shell/frame/tabNavigation.ts';
import { choosePendingMeeting } from '#shell/frame/choosePendingMeeting.ts';
import { requestWorkspaceDrafts } from '#features/moments/workspaceDrafts.ts';
import { isCapturing } from '#features/recording/recorderActivity.ts';
import { useRecorderStore } from '#features/recording/recorderStore.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { useSidebarWorkspaceMode } from './useSidebarWorkspaceMode.ts';
import type { WorkspaceMode } from './workspaceMode.ts';

export type WorkspaceSides = ReturnType<typeof useWorkspaceSides>;

/** The two sides of the workspace, and the ways between them. */
export function useWorkspaceSides() {
  const { pathname, search } = useLocation();
  const goToTab = useTabNavigation();
  const { mode, workPath } = useSidebarWorkspaceMode();
  const capturing = useRecorderStore(isCapturing);

  /** To the running recording, or to where the next one starts. */
  const openRecording = () => {
    useShellLayoutStore.getState().setSidebarOverlay(false);
    if (capturing) useRecorderStore.getState().returnToLive();
    void goToTab(appRoutes.record);
  };
  return {
    mode,
    capturing,
    openRecording,
    choose(wanted: WorkspaceMode) {
      if (wanted === 'record') {
        if (mode === 'work') requestWorkspaceDrafts();
        openRecording();
        return;
      }
      useShellLayoutStore.getState().setSidebarOverlay(false);
      void goToTab(choosePendingMeeting(pathname, search, workPath));
    },
  };
}
