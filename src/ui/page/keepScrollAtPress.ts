import { scrollRegions } from './scrollRegions.ts';

/**
 * Keeps the page in place when a press elsewhere ends the word that an input method is composing. Chrome scrolls back to
 * the word, so the click would miss its target.
 */
export function keepScrollAtPress(): void {
  document.addEventListener(
    'mousedown',
    () => {
      const region = document.activeElement?.closest(scrollRegions);
      if (!region) return;
      const { scrollTop } = region;
      const restore = () => void (region.scrollTop = scrollTop);
      document.addEventListener('compositionend', restore, true);
      // The browser ends the word while it handles the press, so before this timeout.
      setTimeout(() => document.removeEventListener('compositionend', restore, true));
    },
    true,
  );
}
