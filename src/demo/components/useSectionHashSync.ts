import { useEffect, useRef } from 'react';

const byHand = ['wheel', 'touchstart', 'keydown', 'pointerdown'];

/** Keeps the address in step with the section that the reader is in, but for the way to a section that the address names. */
export function useSectionHashSync(activeId: string): void {
  const followsHash = useRef(window.location.hash.length > 1);

  useEffect(() => {
    const follow = () => (followsHash.current = true);
    const leave = () => (followsHash.current = false);
    window.addEventListener('hashchange', follow);
    for (const event of byHand) window.addEventListener(event, leave, { passive: true });
    return () => {
      window.removeEventListener('hashchange', follow);
      for (const event of byHand) window.removeEventListener(event, leave);
    };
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
