/*
 * Gathers everything the palette can offer and turns the typed words into one list of results.
 * Threads, projects, moments and pages come from stores and routes, commands from the command
 * scope, and further moments from a delayed search on the service. Local items are ranked as soon
 * as the query changes, and the service's moments are appended when they arrive. Each item carries
 * its own `run`, so the dialog can start it without knowing what kind it is.
 */
import { useMemo, useState } from 'react';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/capabilities/assistantCapabilities.ts';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useProjectList } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import type { SearchWord } from '#i18n/keys.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { createAssistantTaskState } from '#routing/assistantTask.ts';
import { everyPage, type Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { commands } from '../commands/commands.ts';
import { type CommandScope, useCommandScope } from '../commands/commandScope.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import type { PaletteItem } from './paletteItem.ts';
import { rankPaletteItems } from './rankPaletteItems.ts';
import { usePaletteMomentSearch } from './usePaletteMomentSearch.ts';
import { momentItems, projectItems, threadItems } from './workItems.ts';

/** Returns the words in English and in the current language, so that English words work in every language. */
const searchWords = (t: Translate, words: readonly SearchWord[] = []): string[] =>
  words.flatMap((word) => [word, t(`searchWords.${word}`)]);

/** The todos are only a tab of the profile, but many users search for them. */
const todos: Omit<Page, 'component'> = {
  path: `${appRoutes.profile}?tab=actions`,
  title: 'profile.tabs.actions',
  keywords: ['to-do', 'goals'],
};

/** Returns an item for each page that the user can open. */
function usePageItems(): PaletteItem[] {
  const { t } = useTranslation();
  const { go } = useCommandScope();
  const withAssistantSettings = hasAssistantSettings(useAssistantCapabilities());
  // A page is offered only if it has both a title and keywords. The assistant's settings also need
  // the matching capability.
  return useMemo(
    () =>
      [...everyPage(), todos].flatMap(({ path, title, frame, keywords }) =>
        title && keywords && (path !== appRoutes.assistantSettings || withAssistantSettings)
          ? {
              id: `nav:${path}`,
              group: 'navigation',
              title: t(title),
              keywords: searchWords(t, keywords),
              // Conference pages have their own frame. `inApp` keeps the frame of the application instead.
              run: () => void go(path, frame === 'conference' ? { state: { inApp: true } } : {}),
            }
          : [],
      ),
    [t, go, withAssistantSettings],
  );
}

const recentThreadsShown = 5;
/**
 * These constants keep the same identity in each render. A new empty array as a default would make
 * the memos below compute again every time.
 */
const noProjects: ProjectRecord[] = [];
const noMoments: Moment[] = [];

/**
 * A command without a `when` condition is always offered.
 */
const commandItems = (scope: CommandScope, t: Translate): PaletteItem[] =>
  commands
    .filter(({ when }) => when?.(scope) ?? true)
    .map(({ id, label, icon, keys, keywords, run }) => ({
      id: `command:${id}`,
      group: 'commands',
      title: t(label(scope)),
      icon,
      shortcut: keys,
      keywords: searchWords(t, keywords),
      run: () => run(scope),
    }));

/** Returns the palette's query, and the results for it. */
export function useCommandPalette() {
  const { t } = useTranslation();
  const scope = useCommandScope();
  // Starts with the words that were typed before the palette had loaded. The store is read without
  // a subscription, because only the initial value matters.
  const [text, setQuery] = useState(useShellLayoutStore.getState().paletteWords);
  const query = text.trim();

  const threads = useChatStore((profile) => profile.threads);
  const { items: projects = noProjects } = useProjectList('all');
  const moments = useMomentStore((store) => store.moments);
  const momentSearch = usePaletteMomentSearch(query);
  const found = momentSearch.value ?? noMoments;
  // The search counts as running until there is a value or an error, which includes the pause
  // before the request is sent.
  const isSearching = momentSearch.value === undefined && momentSearch.error === undefined;
  const pages = usePageItems();
  const commandList = useMemo(() => commandItems(scope, t), [scope, t]);
  const itemContext = useMemo(() => ({ t, go: scope.go }), [t, scope]);
  const threadList = useMemo(
    () => threadItems(threads, projects, itemContext),
    [threads, projects, itemContext],
  );

  const results = useMemo((): PaletteItem[] => {
    // Without a query nothing is ranked: the list is the five latest threads and then all
    // available commands, without the limit for each group.
    if (!query) return [...threadList.slice(0, recentThreadsShown), ...commandList];
    const { knownItems, foundItems } = momentItems(moments, found, query, itemContext);
    // Threads lose their shortcut here, because its number follows their recency and not their
    // place among the results.
    const items = [
      ...threadList.map((thread) => ({ ...thread, shortcut: undefined })),
      ...projectItems(projects, itemContext),
      ...knownItems,
      ...commandList,
      ...pages,
    ];
    // Outside the work mode, meetings come before the other groups.
    const first = scope.atWork ? undefined : 'meetings';
    // Put the service's results last, because they arrive later and would move the visible results.
    const fitting = [
      ...rankPaletteItems(items, query, { first }),
      ...rankPaletteItems(foundItems, query),
    ];
    // The "ask" item has to wait until the search has ended. Otherwise it would appear while
    // matches may still arrive, and Enter would start a thread too early. After a failed search it
    // is offered as well.
    if (fitting.length > 0 || isSearching) return fitting;
    return [
      {
        id: 'ask',
        group: 'ask',
        title: t('ui2.shell.palette.askInNewThread', { query }),
        run() {
          // The query travels as the prompt in the navigation state. The target is the list of
          // threads of the current project, or the personal one if the page belongs to no project.
          const state = createAssistantTaskState({ prompt: query });
          void scope.go(threadsHome(scope.projectId), { state });
        },
      },
    ];
  }, [
    query,
    threadList,
    projects,
    moments,
    found,
    isSearching,
    commandList,
    pages,
    itemContext,
    scope,
    t,
  ]);

  // Returns the text as typed, not the trimmed query. The field shows this value, so trimming it
  // would remove the space after a word before the next one can be typed.
  return { query: text, setQuery, results, momentSearch };
}
