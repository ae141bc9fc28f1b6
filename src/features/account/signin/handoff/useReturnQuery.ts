import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Hands over what another site has sent along. It is good for one try, and nobody finds it in the address or the history
 * afterwards.
 */
export function useReturnQuery(take: (query: URLSearchParams) => void): void {
  const taken = useRef(false);
  const takeNow = useEffectEvent(take);
  useEffect(() => {
    if (taken.current) return;
    taken.current = true;
    const query = new URLSearchParams(location.search);
    history.replaceState(history.state, '', location.pathname);
    takeNow(query);
  }, []);
}
