import { useEffect, useState } from 'react';
import type { Moment } from '#moments/records.ts';
import { apiFacade } from '#transport/http/facade.ts';

const pause = 250;
const nothing: Moment[] = [];

/** What the service finds for the query, once the user stops typing. An answer for another query never shows. */
export function usePaletteMomentSearch(query: string): Moment[] {
  const [found, setFound] = useState({ query: '', moments: nothing });
  useEffect(() => {
    if (!query) return undefined;
    let current = true;
    const search = async () => {
      const moments = await apiFacade.listMoments({ query, limit: 8 }).then(
        (page) => page.moments,
        () => nothing,
      );
      if (current) setFound({ query, moments });
    };
    const timer = setTimeout(search, pause);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [query]);
  return found.query === query ? found.moments : nothing;
}
