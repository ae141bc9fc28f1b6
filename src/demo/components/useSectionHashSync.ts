import { useEffect, useRef } from 'react';
import { onUserAct } from '#ui/environment/onUserAct.ts';

/** Keeps the address in step with the section that the reader is in, but for the way to a section that the address names. */
export function useSectionHashSync(activeId: string): void {
  const followsHash = useRef(window.location.hash.length > 1);

  useEffect(() => {
    const shown = new AbortController();
    const { signal } = shown;
    window.addEventListener('hashchange', () => void (followsHash.current = true), { signal });
    onUserAct(() => void (followsHash.current = false), signal);
    return () => shown.abort();
  }, []);

  useEffect(() => {
    if (followsHash.current) return;
    const { pathname, search, hash } = window.location;
    const wanted = window.scrollY > 0 ? `#${activeId}` : '';
    // The router would scroll, and the browser would keep every section as a step of the way back.
    if (hash !== wanted)
      window.history.replaceState(window.history.state, '', pathname + search + wanted);
  }, [activeId]);
}
