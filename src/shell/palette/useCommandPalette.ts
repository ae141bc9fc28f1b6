/*
 * Turns what the user types into the palette's results. Without a query it offers a few threads
 * and the commands; with one, it ranks threads, projects, moments, commands and pages together,
 * and if none fits, a single entry asks the assistant. Moments come from the local store and from
 * a search whose state is handed on to the caller.
 */
import { useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import { createAssistantTaskState } from '#features/assistant/chat/assistantTask.ts';
import { threadsHome } from '#features/assistant/chat/threadRoute.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useProfileStore } from '#features/assistant/chat/profileStore.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#texts/texts.ts';
import { currentProjectOf } from '../sidebar/projectNodes.ts';
import type { PaletteItem } from './paletteItem.ts';
import { rankPaletteItems } from './rankPaletteItems.ts';
import { useCommandItems } from './useCommandItems.ts';
import { usePageItems } from './usePageItems.ts';
import { usePaletteMomentSearch } from './usePaletteMomentSearch.ts';
import { momentItems, projectItems, threadItems } from './workItems.ts';

const recentThreadsShown = 5;
/**
 * One shared array, because a new one from each selector call would look like a change to the
 * store hook and to the memos below.
 */
const noProjects: ProjectRecord[] = [];

/** What the palette offers for the words that the user types. */
export function useCommandPalette() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const projectId = currentProjectOf(useCurrentPath());
  const [text, setQuery] = useState('');
  // Search and results use the trimmed text, but the raw text is returned for the input. Otherwise
  // a space at the end would vanish while the user types.
  const query = text.trim();

  const sessions = useProfileStore((profile) => profile.sessions);
  const projects = useProjectStore(({ scopes }) => scopes.all.items ?? noProjects);
  const moments = useMomentStore((store) => store.moments);
  const { state: searchState, moments: found } = usePaletteMomentSearch(query);
  const commands = useCommandItems();
  const pages = usePageItems();
  // Kept stable, since the threads and the results are rebuilt whenever it changes.
  const place = useMemo(() => ({ t, go: (path: string) => void navigate(path) }), [t, navigate]);
  const threads = useMemo(
    () => threadItems(sessions, projects, place),
    [sessions, projects, place],
  );

  const results = useMemo((): PaletteItem[] => {
    if (!query) return [...threads.slice(0, recentThreadsShown), ...commands];
    const items = [
      ...threads.map((thread) => ({ ...thread, shortcut: undefined })),
      ...projectItems(projects, place),
      ...momentItems(moments, found, query, place),
      ...commands,
      ...pages,
    ];
    const fitting = rankPaletteItems(items, query);
    if (fitting.length > 0) return fitting;
    const task = createAssistantTaskState({ prompt: query });
    return [
      {
        id: 'ask',
        group: 'ask',
        title: t('ui2.shell.palette.askInNewThread', { query }),
        // The query travels as the prompt of a task in the location state, not in the address.
        run: () => void navigate(threadsHome(projectId), { state: task }),
      },
    ];
  }, [query, threads, projects, moments, found, commands, pages, place, t, navigate, projectId]);

  return { query: text, setQuery, results, searchState };
}
