import { useEffect, useEffectEvent, useRef } from 'react';
import { parsePositiveIntegerParam } from './positiveInteger.ts';
import { useConferenceQuery } from './useConferenceQuery.ts';

const mostPages = 100;

/** How many parts of its list a page is asked for by its address. */
export function useWantedPages(): number {
  const { query } = useConferenceQuery();
  return Math.min(parsePositiveIntegerParam(query.get('pages')) ?? 1, mostPages);
}

/** Notes in the address how many parts of a list the user has read on to, so that they are there again on the way back. */
export function useNotedPages(pages: number | undefined): void {
  const { updateQuery } = useConferenceQuery();
  const knownPages = useRef(pages);
  const notePages = useEffectEvent(() => {
    const before = knownPages.current;
    knownPages.current = pages;
    if (before && pages && pages > before) updateQuery({ pages: String(pages) });
  });
  useEffect(() => notePages(), [pages]);
}
