/*
 * Searches moments after a pause in typing. Each answer is stored with its query and compared
 * during the render, so a changed query reads as searching at once, without a reset.
 */
import { useEffect, useState } from 'react';
import type { Moment } from '#features/moments/records.ts';
import { momentsApi } from '#features/moments/api.ts';

export interface MomentSearch {
  state: 'searching' | 'done' | 'failed';
  moments: Moment[];
}

const pause = 250;
const searching: MomentSearch = { state: 'searching', moments: [] };
const failed: MomentSearch = { state: 'failed', moments: [] };

/** What the service finds for the query, once the user stops typing. An answer for another query never shows. */
export function usePaletteMomentSearch(query: string): MomentSearch {
  const [answer, setAnswer] = useState({ query: '', search: searching });
  useEffect(() => {
    // An empty query sends no request, and its result stays 'searching' without moments.
    if (!query) return undefined;
    // clearTimeout can't stop a request that is already under way, so this flag drops its answer.
    let current = true;
    const ask = async () => {
      const search = await momentsApi.listMoments({ query, limit: 8 }).then(
        ({ moments }): MomentSearch => ({ state: 'done', moments }),
        () => failed,
      );
      if (current) setAnswer({ query, search });
    };
    const timer = setTimeout(ask, pause);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [query]);
  return answer.query === query ? answer.search : searching;
}
