import { useEffect, useRef } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const spaceAbove = 16;

/** Scrolls the preview to the card of a guest when the guest is selected. */
export function usePreviewScroll(guestIndex: number | undefined, guestKey: string | undefined) {
  const preview = useRef<HTMLDivElement>(null);
  const shownFor = useRef<string>(undefined);
  useEffect(() => {
    if (!guestKey) shownFor.current = undefined;
    if (!guestKey || guestIndex === undefined || shownFor.current === guestKey) return;
    const pane = preview.current!;
    const card = pane.querySelectorAll<HTMLElement>('[data-participant]')[guestIndex];
    if (!card) return;
    shownFor.current = guestKey;
    const distance = card.getBoundingClientRect().top - pane.getBoundingClientRect().top;
    const top = Math.max(0, pane.scrollTop + distance - spaceAbove);
    pane.scrollTo({ top, behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
  });
  return preview;
}
