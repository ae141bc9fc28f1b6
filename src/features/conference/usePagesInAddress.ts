import { useEffect, useEffectEvent, useRef } from 'react';
import { parsePositiveIntegerParam } from './positiveInteger.ts';
import { useConferenceQuery } from './useConferenceQuery.ts';

const mostPages = 100;

/** Returns how many pages of a list should be loaded, according to the address. */
export function useWantedPages(): number {
  const { query } = useConferenceQuery();
  return Math.min(parsePositiveIntegerParam(query.get('pages')) ?? 1, mostPages);
}

/** Stores in the address how many pages of a list are loaded, so that the same pages load when the user comes back. */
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
