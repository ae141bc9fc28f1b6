import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `take` once with the query of this page's URL. Then removes the query from the address and the history, because
 * it contains a secret code.
 */
export function useReturnQuery(take: (query: URLSearchParams) => void): void {
  const isTaken = useRef(false);
  const takeNow = useEffectEvent(take);
  useEffect(() => {
    if (isTaken.current) return;
    isTaken.current = true;
    const query = new URLSearchParams(location.search);
    history.replaceState(history.state, '', location.pathname);
    takeNow(query);
  }, []);
}
