import { useEffect, useRef } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';

/**
 * Names the window, and with it the entry in the browser's history, after the page. It is a component of its own, so
 * that a new name draws nothing else anew.
 */
export function WindowTitle(): null {
  const { t } = useTranslation();
  const ownName = usePageNameStore(({ name }) => name);
  const titleKey = useCurrentPage()?.title;
  const title = ownName || (titleKey ? t(titleKey) : 'Vorlane');
  useEffect(() => {
    // The mini program shows it above the page, beside its own name.
    const isWhole = title.includes('Vorlane') || isMiniProgram();
    document.title = isWhole ? title : `${title} - Vorlane`;
  }, [title]);
  return null;
}

/** Puts the focus on the heading of a page that the user has opened, unless the page or the user has put it elsewhere. */
export function useHeadingFocus(): void {
  const key = useCurrentPage()?.key;
  const lastKey = useRef(key);
  useEffect(() => {
    // The first page begins at its top, also for whoever has pressed something while it came.
    const isFirst = lastKey.current === key;
    lastKey.current = key;
    if (isFirst || !navigator.userActivation.hasBeenActive) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    let found: HTMLElement | undefined;
    const arrival = new MutationObserver(awaitHeading);
    function awaitHeading(): void {
      // A page may bring its heading anew with what it has loaded.
      if (found?.isConnected) return;
      const heading = document.querySelector<HTMLElement>('#root main h1');
      // What covers the page, as the menu that led here, holds the focus until it has gone.
      if (!heading || heading.closest('[aria-hidden="true"]')) return;
      if (document.activeElement?.closest('[role="menu"], [role="dialog"]')) return;
      found = heading;
      clearTimeout(timer);
      // It gives the focus back to where it was opened, and only then is it the page's turn.
      timer = setTimeout(() => {
        const focused = document.activeElement;
        // What is around the heading has it only until the page has come.
        if (focused?.closest('main > *') && !focused.contains(heading)) return;
        heading.tabIndex = -1;
        heading.focus({ preventScroll: true });
      });
    }
    const stop = () => {
      arrival.disconnect();
      clearTimeout(timer);
      removeEventListener('keydown', stop, true);
      removeEventListener('pointerdown', stop, true);
    };
    // Whoever has gone on meanwhile stays where they are.
    addEventListener('keydown', stop, true);
    addEventListener('pointerdown', stop, true);
    arrival.observe(document.body, {
      subtree: true,
      childList: true,
      attributeFilter: ['aria-hidden'],
    });
    awaitHeading();
    return stop;
  }, [key]);
}
