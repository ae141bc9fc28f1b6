import { useLocation } from 'react-router';
import { requestWorkspaceDrafts } from '#ui/saving/workspaceDrafts.ts';
import { appRoutes } from '#routing/paths.ts';
import { returnToRecording } from '../commands/commands.ts';
import { usePlace } from '../commands/place.ts';
import { choosePendingMeeting } from '../frame/choosePendingMeeting.ts';
import { useSidebarWorkspaceMode } from './useSidebarWorkspaceMode.ts';
import type { WorkspaceMode } from './workspaceMode.ts';

export type WorkspaceSides = ReturnType<typeof useWorkspaceSides>;

/** The two sides of the workspace, and the ways between them. */
export function useWorkspaceSides() {
  const { pathname, search } = useLocation();
  const place = usePlace();
  const { mode, workPath } = useSidebarWorkspaceMode();
  return {
    mode,
    choose(wanted: WorkspaceMode) {
      if (wanted === 'work') {
        place.goToTab(choosePendingMeeting(pathname, search, workPath));
        return;
      }
      if (mode === 'work') requestWorkspaceDrafts();
      if (place.capturing) returnToRecording.run(place);
      else place.goToTab(appRoutes.record);
    },
  };
}
