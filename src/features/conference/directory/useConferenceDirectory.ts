/*
 * Loads conferences page by page and narrows them to those that match the search text. The address
 * holds the state: it supplies the search text, the chosen conference and the number of pages to
 * load at first, and the returned setters write back to it. The filter runs on loaded items, so a
 * match on a page not yet loaded stays absent from the result.
 */
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { collectPages } from '#transport/calls/pages.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { useConferenceQuery } from '../useConferenceQuery.ts';
import { useNotedPages, useWantedPages } from '../usePagesInAddress.ts';

const pageSize = 50;

interface Directory {
  items: ConferenceRecord[];
  next_page_token: string;
  /** Number of result pages that have been loaded. */
  pages: number;
}

const readPage = (page_token?: string) =>
  conferenceApi.listConferences({ limit: pageSize, page_token });

const searchTextOf = (conference: ConferenceRecord): string => {
  // Missing parts are dropped before joining, so that they leave no double spaces: a name 'Tides'
  // and a location 'Pier' give 'Tides Pier'.
  const { name, description, location, organizer_display_name } = conference;
  const parts = [name, description, location, organizer_display_name];
  return normalizeSearchText(parts.filter(Boolean).join(' '));
};

/** Returns the list of conferences, filtered by the search text in the page's address. */
export function useConferenceDirectory() {
  const { query, updateQuery } = useConferenceQuery();
  const wantedPages = useWantedPages();

  async function load(loaded?: Directory): Promise<Directory> {
    if (loaded) {
      // Loading more reads a single page after the last token and returns just its items, while
      // the count covers all pages so far: 2 becomes 3.
      const next = await readPage(loaded.next_page_token);
      return { ...next, pages: loaded.pages + 1 };
    }
    const { items, nextToken, pages } = await collectPages(readPage, wantedPages);
    // During loading, a new conference can push another one onto the next page, so remove duplicates.
    const each = new Map(items.map((conference) => [conference.conference_id, conference]));
    return { items: [...each.values()], next_page_token: nextToken, pages };
  }
  const list = useLoadedList('conferences', load, ({ conference_id }) => conference_id);

  useNotedPages(list.value?.pages);
  useRevalidation(list.refresh, { eachMinute: true });

  const search = query.get('q') ?? '';
  const normalizedQuery = normalizeSearchText(search);
  const found = (list.value?.items ?? []).filter((conference) =>
    searchTextOf(conference).includes(normalizedQuery),
  );
  // The slug is looked up among the matches. If the search hides that conference, the first match
  // is selected instead, and nothing is selected when there are no matches.
  const slug = query.get('conference');
  return {
    list,
    search,
    setSearch: (text: string) => updateQuery({ q: text }, { replace: true }),
    found,
    selected: found.find((conference) => conference.slug === slug) ?? found[0],
    select: (conference: ConferenceRecord) => updateQuery({ conference: conference.slug }),
  };
}
