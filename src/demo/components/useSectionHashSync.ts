import { useEffect, useRef } from 'react';
import { onUserAct } from '#ui/environment/onUserAct.ts';

/**
 * Writes the active section into the hash of the URL. After a jump to a section, the hash stays unchanged until the
 * visitor scrolls, clicks or presses a key.
 */
export function useSectionHashSync(activeId: string): void {
  const keepsHash = useRef(window.location.hash.length > 1);

  useEffect(() => {
    const shown = new AbortController();
    const { signal } = shown;
    window.addEventListener('hashchange', () => void (keepsHash.current = true), { signal });
    onUserAct(() => void (keepsHash.current = false), signal);
    return () => shown.abort();
  }, []);

  useEffect(() => {
    if (keepsHash.current) return;
    const { pathname, search, hash } = window.location;
    const wanted = window.scrollY > 0 ? `#${activeId}` : '';
    // Don't use the router here, because it would scroll the page.
    if (hash !== wanted)
      window.history.replaceState(window.history.state, '', pathname + search + wanted);
  }, [activeId]);
}
