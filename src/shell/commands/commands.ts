import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import type { SearchWord, TextKey } from '#i18n/keys.ts';
import { startRecordingState } from '#routing/intents.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import {
  AudioLinesIcon,
  FolderPlusIcon,
  type IconComponent,
  LogOutIcon,
  MicIcon,
  PanelLeftIcon,
  PanelRightIcon,
  SearchIcon,
  SettingsIcon,
  SquarePenIcon,
  SunMoonIcon,
} from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { openProjectForm } from '../sidebar/projects/openProjectForm.ts';
import type { CommandScope } from './commandScope.ts';

/** An action that the user can start on every page of the workspace. */
export interface Command {
  id: string;
  label: (scope: CommandScope) => TextKey;
  icon: IconComponent;
  /** Keyboard shortcut, for example "Mod+B". */
  keys?: string;
  /** Whether the shortcut also works while the user is typing. */
  whileTyping?: boolean;
  /** Words that find the command in the palette, in addition to its label. */
  keywords?: SearchWord[];
  /** Whether the command is available. Without this function, it always is. */
  when?: (scope: CommandScope) => boolean;
  run: (scope: CommandScope) => void;
}

const layout = useShellLayoutStore.getState;

/** Opens an empty thread, and focuses its text field, even if the page already shows an empty thread. */
export async function openNewThread(go: CommandScope['go'], projectId?: string): Promise<void> {
  await go(threadsHome(projectId));
  focusComposer();
}

export const newThread: Command = {
  id: 'new-thread',
  label: ({ projectId }) => `ui2.shell.commands.${projectId ? 'newProjectThread' : 'newThread'}`,
  icon: SquarePenIcon,
  // Browsers open a new window with this shortcut, and the page gets no event.
  keys: isDesktopHost() ? 'Mod+N' : undefined,
  keywords: ['new', 'thread', 'chat'],
  run: ({ go, projectId }) => void openNewThread(go, projectId),
};

export const newProject: Command = {
  id: 'new-project',
  label: () => 'ui2.shell.commands.newProject',
  icon: FolderPlusIcon,
  keywords: ['new', 'project'],
  async run({ go, atWork }) {
    // The form is in the sidebar. Opening a page closes a sidebar that covers it, so open the page first.
    if (!atWork) await go(appRoutes.projects, { flushSync: true });
    openProjectForm();
  },
};

export const startRecording: Command = {
  id: 'start-recording',
  label: () => 'ui2.shell.commands.startRecording',
  icon: MicIcon,
  keywords: ['record', 'mic'],
  when: ({ capturing }) => !capturing,
  run: ({ go }) => void go(appRoutes.record, { state: startRecordingState() }),
};

export const returnToRecording: Command = {
  id: 'return-to-recording',
  label: () => 'ui2.shell.commands.returnToRecording',
  icon: AudioLinesIcon,
  keywords: ['record', 'mic'],
  when: ({ capturing }) => capturing,
  run({ goToTab }) {
    useRecorderStore.getState().returnToLive();
    goToTab(appRoutes.record);
  },
};

export const openSettings: Command = {
  id: 'settings',
  label: () => 'ui2.shell.commands.openSettings',
  icon: SettingsIcon,
  keywords: ['settings', 'preferences'],
  run: ({ go }) => void go(appRoutes.settings),
};

export const toggleSidebar: Command = {
  id: 'sidebar',
  label: () => 'ui2.shell.commands.toggleSidebar',
  icon: PanelLeftIcon,
  keys: 'Mod+B',
  keywords: ['sidebar'],
  run: () => layout().toggleSidebar(),
};

export const toggleReview: Command = {
  id: 'review',
  label: () => 'ui2.shell.commands.toggleReview',
  icon: PanelRightIcon,
  keys: 'Mod+Alt+B',
  keywords: ['review', 'panel'],
  run: () => layout().toggleReview(),
};

const changeAppearance: Command = {
  id: 'appearance',
  label: ({ dark }) => `ui2.shell.commands.${dark ? 'lightMode' : 'darkMode'}`,
  icon: SunMoonIcon,
  keywords: ['theme', 'appearance', 'dark', 'light'],
  when: ({ setDark }) => setDark !== undefined,
  run: ({ dark, setDark }) => setDark?.(!dark),
};

export const signOut: Command = {
  id: 'sign-out',
  label: () => 'userMenu.logout',
  icon: LogOutIcon,
  run: (scope) => scope.signOut(),
};

export const openPalette: Command = {
  id: 'palette',
  label: () => 'ui2.shell.sidebar.search',
  icon: SearchIcon,
  keys: 'Mod+K',
  whileTyping: true,
  run() {
    layout().setSidebarOverlay(false);
    layout().togglePalette();
  },
};

/** The commands in the order in which the palette lists them. */
export const commands: Command[] = [
  newThread,
  newProject,
  startRecording,
  returnToRecording,
  openSettings,
  toggleSidebar,
  toggleReview,
  changeAppearance,
];
