import { useMomentStore } from '../momentStore.ts';

/** Only at its very top does a list not jump when something new comes. */
export function isAtTop(list: HTMLElement | null): boolean {
  const { listing, listingMore } = useMomentStore.getState();
  if (!list || listing.loading || listingMore.loading) return false;
  return Math.max(list.scrollTop, window.scrollY, document.documentElement.scrollTop) === 0;
}
