import { useEffect, useRef } from 'react';
import { useCurrentPage } from '#routing/pages.ts';
import type { FocusKeeper } from '#ui/environment/keepFocus.ts';

let keeper: Promise<FocusKeeper | undefined> | undefined;

/** It comes with the first press: until then, nothing takes the focus away. */
function loadKeeper(): Promise<FocusKeeper | undefined> {
  const focused = document.activeElement;
  keeper ??= import('#ui/environment/keepFocus.ts').then(
    ({ keepFocus }) => keepFocus(document.body, focused),
    // The next page tries again.
    () => (keeper = undefined),
  );
  return keeper;
}

export function keepFocusOncePressed(): void {
  addEventListener('click', () => void loadKeeper(), { capture: true, once: true });
}

/** The first page begins at its top, also for whoever has pressed something while it came. */
export function useHeadingFocus(): void {
  const key = useCurrentPage()?.key;
  const lastKey = useRef(key);
  useEffect(() => {
    const isFirst = lastKey.current === key;
    lastKey.current = key;
    if (isFirst || !navigator.userActivation.hasBeenActive) return;
    void loadKeeper().then((focus) => focus?.awaitHeading());
  }, [key]);
}
