import { useEffect, useRef } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const spaceAbove = 16;

/** Scrolls the preview once to the card of each guest who is opened. `shownKeys` has the order of the cards. */
export function usePreviewScroll(shownKeys: string[], openKey?: string) {
  const preview = useRef<HTMLDivElement>(null);
  /** The guest to whose card the preview has already scrolled. */
  const scrolledTo = useRef<string>(undefined);
  useEffect(() => {
    if (!openKey) scrolledTo.current = undefined;
    if (!openKey || scrolledTo.current === openKey) return;
    const pane = preview.current!;
    const cards = pane.querySelectorAll<HTMLElement>('[data-participant]');
    const card = cards[shownKeys.indexOf(openKey)];
    if (!card) return;
    scrolledTo.current = openKey;
    const distance = card.getBoundingClientRect().top - pane.getBoundingClientRect().top;
    const top = Math.max(0, pane.scrollTop + distance - spaceAbove);
    pane.scrollTo({ top, behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
  });
  return preview;
}
