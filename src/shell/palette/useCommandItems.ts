/*
 * Builds the palette's commands, from a new thread to the switch of the theme. Titles and actions
 * depend on the current path, on whether a recording is being captured and on the appearance, so
 * the list is rebuilt when one of these changes. The layout actions are read through getState,
 * which doesn't subscribe the component to the store.
 */
import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { shellStartRecording } from '#routing/intents.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadsHome } from '#features/assistant/chat/threadRoute.ts';
import { isCapturing } from '#features/recording/recorderActivity.ts';
import { useRecorderStore } from '#features/recording/recorderStore.ts';
import { useUi2Preferences } from '#features/skins/ui2/useUi2Preferences.ts';
import { useTranslation } from '#texts/texts.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { openProjectForm } from '../sidebar/openProjectForm.ts';
import { currentProjectOf } from '../sidebar/projectNodes.ts';
import { workspaceModeOf } from '../sidebar/workspaceMode.ts';
import type { PaletteItem } from './paletteItem.ts';

/** What the palette can do besides opening something. */
export function useCommandItems(): PaletteItem[] {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const path = useCurrentPath();
  const projectId = currentProjectOf(path);
  const showsProjects = workspaceModeOf(path) === 'work';
  const capturing = useRecorderStore(isCapturing);
  const dark = useSkinContext().appearance === 'dark';
  const preferences = useUi2Preferences();

  return useMemo(() => {
    const { toggleSidebar, toggleReview } = useShellLayoutStore.getState();
    const record = () => {
      if (capturing) useRecorderStore.getState().returnToLive();
      // While capturing, the navigation carries no start request, so the record page isn't asked
      // to start a second recording.
      void navigate(appRoutes.record, {
        state: capturing ? null : { [shellStartRecording]: true },
      });
    };
    // Outside the work pages, this goes to the projects page first; flushSync makes the router
    // apply that page synchronously, so it stands before the form opens. On a work page the form
    // opens at once.
    const createProject = async () => {
      // A new page closes a sidebar that lies over it, so the page comes first.
      if (!showsProjects) await navigate(appRoutes.projects, { flushSync: true });
      openProjectForm();
    };
    const commands: Omit<PaletteItem, 'group'>[] = [
      {
        id: 'new-thread',
        title: t(`ui2.shell.commands.${projectId ? 'newProjectThread' : 'newThread'}`),
        shortcut: 'Mod+N',
        keywords: ['new', 'thread', 'chat'],
        // The same projectId picks the title above and the target here, so the two agree.
        run: () => void navigate(threadsHome(projectId)),
      },
      {
        id: 'new-project',
        title: t('ui2.shell.commands.newProject'),
        keywords: ['project'],
        run: () => void createProject(),
      },
      {
        id: 'record',
        title: t(`ui2.shell.commands.${capturing ? 'returnToRecording' : 'startRecording'}`),
        keywords: ['record', 'mic'],
        run: record,
      },
      {
        id: 'settings',
        title: t('ui2.shell.commands.openSettings'),
        keywords: ['settings', 'preferences'],
        run: () => void navigate(appRoutes.settings),
      },
      {
        id: 'sidebar',
        title: t('ui2.shell.commands.toggleSidebar'),
        shortcut: 'Mod+B',
        keywords: ['sidebar'],
        run: toggleSidebar,
      },
      {
        id: 'review',
        title: t('ui2.shell.commands.toggleReview'),
        shortcut: 'Mod+Alt+B',
        keywords: ['review', 'panel'],
        run: toggleReview,
      },
      {
        id: 'theme',
        title: t(`ui2.shell.commands.${dark ? 'lightMode' : 'darkMode'}`),
        keywords: ['theme', 'dark', 'light'],
        // The title and the action both depend on dark: in dark mode the entry offers the light
        // one and saves 'light'. Without preferences the command does nothing.
        run: () => void preferences?.update({ appearance: dark ? 'light' : 'dark' }),
      },
    ];
    // Adds what the commands share. The prefix keeps their ids apart from those of other items:
    // 'record' becomes 'command:record', while pages start with 'nav:'.
    return commands.map((command) => ({
      ...command,
      id: `command:${command.id}`,
      group: 'commands',
    }));
  }, [t, navigate, projectId, showsProjects, capturing, dark, preferences]);
}
