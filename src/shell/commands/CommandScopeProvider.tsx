/*
 * Collects what commands need to know and do in one `CommandScope`: the current project and mode,
 * recording, appearance, navigation and signing out. The values come from the path, stores and
 * hooks, so the scope follows the page. Commands use it to decide whether they are available, and
 * the palette's items navigate through it.
 */
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useConfirmedLogout } from '#features/account/session/useConfirmedLogout.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { isCapturing } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useThemeChoice } from '#features/skins/themes/useThemeChoice.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { useTabNavigation } from '../frame/tabNavigation.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { currentProjectOf } from '../sidebar/projects/projectNodes.ts';
import { workspaceModeOf } from '../sidebar/workspaceMode.ts';
import { type CommandScope, CommandScopeContext } from './commandScope.ts';

/** Returns the project that the page belongs to, or undefined if the user no longer has access to it. */
function useCurrentProject(path: string): string | undefined {
  const projectId = currentProjectOf(path);
  // The list must be loaded to its last page before a missing id proves anything. Until then the
  // project from the path is kept, since it may be on a later page.
  const isGone = useProjectStore(
    ({ scopes: { all } }) =>
      projectId !== undefined && all.loaded && !all.nextPageToken && !all.ids.includes(projectId),
  );
  return isGone ? undefined : projectId;
}

/** Provides the `CommandScope` to the components below. */
export function CommandScopeProvider({ children }: { children: ReactNode }) {
  const path = useCurrentPath();
  const projectId = useCurrentProject(path);
  const navigate = useNavigate();
  const changeTab = useTabNavigation();
  const capturing = useRecorderStore(isCapturing);
  const dark = useSkinContext().appearance === 'dark';
  const theme = useThemeChoice();
  const [signOut, signOutDialog] = useConfirmedLogout();

  const { uncoverPage } = useShellLayoutStore.getState();
  // `setDark` is undefined if there is no theme choice or the theme fixes its mode, so commands
  // can tell that the appearance can't be changed.
  const scope: CommandScope = {
    projectId,
    atWork: workspaceModeOf(path) === 'work',
    capturing,
    dark,
    async go(to, options) {
      // Uncovers the page before navigating, so that the target isn't left covered. `goToTab` does
      // the same.
      uncoverPage();
      await navigate(to, options);
    },
    goToTab(to) {
      uncoverPage();
      void changeTab(to);
    },
    setDark:
      theme && !theme.modeIsFixed
        ? (isDark) => void theme.choose({ appearance: isDark ? 'dark' : 'light' })
        : undefined,
    signOut: () => void signOut(),
  };
  // The dialog for signing out is rendered here, beside the children, so it doesn't depend on the
  // component that started the command, such as a palette that has closed.
  return (
    <CommandScopeContext value={scope}>
      {children}
      {signOutDialog}
    </CommandScopeContext>
  );
}
