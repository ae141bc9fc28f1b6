import type { ChatThread } from '#features/assistant/chat/threads/thread.ts';
import {
  recentThreads,
  threadTitle,
  visibleThreads,
} from '#features/assistant/chat/threads/threadLists.ts';
import { momentMatchesQuery } from '#features/moments/momentMatchesQuery.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { formatDate } from '#i18n/dates.ts';
import type { Translate } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadPath } from '#routing/threadRoute.ts';
import type { PaletteItem } from './paletteItem.ts';

interface ItemContext {
  t: Translate;
  go: (path: string) => void;
}

/** Returns the visible threads, the most recent first. Keyboard shortcuts open the first nine of them. */
export const threadsByRecency = (threads: ChatThread[]): ChatThread[] =>
  recentThreads(visibleThreads({ threads }));

/** Returns the keyboard shortcut that opens a thread, or undefined after the ninth thread. `index` counts from 0. */
export const threadKeys = (index: number): string | undefined =>
  index < 9 ? `Mod+${index + 1}` : undefined;

export function threadItems(
  threads: ChatThread[],
  projects: ProjectRecord[],
  { t, go }: ItemContext,
): PaletteItem[] {
  const projectNames = new Map(projects.map(({ project_id, name }) => [project_id, name]));
  return threadsByRecency(threads).flatMap((thread, index) => {
    const path = threadPath(thread);
    if (!path) return [];
    const { key, projectId } = thread;
    return {
      id: `thread:${key}`,
      group: 'threads',
      title: threadTitle(thread),
      subtitle: projectId
        ? (projectNames.get(projectId) ?? t('ui2.shell.palette.project'))
        : t('ui2.shell.sidebar.assistant'),
      shortcut: threadKeys(index),
      run: () => go(path),
    };
  });
}

export const projectItems = (projects: ProjectRecord[], { go }: ItemContext): PaletteItem[] =>
  projects.map(({ project_id, name, description }) => ({
    id: `project:${project_id}`,
    group: 'projects',
    title: name,
    subtitle: description || undefined,
    run: () => go(appRoutes.project(project_id)),
  }));

/** Returns items for the moments that match the query. Moments that only the service has found are in `foundItems`. */
export function momentItems(
  shown: Moment[],
  found: Moment[],
  query: string,
  { t, go }: ItemContext,
) {
  const matching = shown.filter((moment) => momentMatchesQuery(moment, query));
  const others = found.filter(({ id }) => !matching.some((moment) => moment.id === id));
  const toItem = (moment: Moment, searchedText: string): PaletteItem => {
    const { id, title, occurred_at } = moment;
    // If the title and summary don't match, the words are in the transcript.
    const tab = momentMatchesQuery(moment, query) ? '' : '?tab=transcript';
    return {
      id: `moment:${id}`,
      group: 'meetings',
      title: title || t('ui2.shell.palette.untitledMeeting'),
      subtitle: formatDate(occurred_at) || undefined,
      keywords: [searchedText],
      run: () => go(`${appRoutes.moment(id)}${tab}`),
    };
  };
  return {
    knownItems: matching.map((moment) => toItem(moment, moment.summary ?? '')),
    // The service also searches transcripts. The query is added to the keywords, so that the palette doesn't filter
    // these moments out.
    foundItems: others.map((moment) => toItem(moment, `${moment.summary ?? ''} ${query}`)),
  };
}
