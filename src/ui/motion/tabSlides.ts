import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { animateTabSlide, ghostClass } from './animateTabSlide.ts';

/** The attributes that can mark a tab as selected, and the values with which they do. */
const activeWhen: Record<string, (value: string) => boolean> = {
  'aria-selected': (value) => value === 'true',
  'aria-pressed': (value) => value === 'true',
  'aria-current': (value) => value !== 'false',
  'data-state': (value) => value === 'active' || value === 'on',
  class: (value) => value.split(/\s+/).includes('is-active'),
};

/**
 * Animates every row of tabs inside `root`: the background of the selected tab slides to the next one. Returns a
 * function that stops this.
 */
export function observeTabSlides(root: HTMLElement = document.body): () => void {
  const observer = new MutationObserver((changes) => {
    if (!prefersReducedMotion()) slideChangedTabs(changes);
  });
  observer.observe(root, {
    subtree: true,
    attributeFilter: Object.keys(activeWhen),
    attributeOldValue: true,
  });
  return () => observer.disconnect();
}

function slideChangedTabs(changes: MutationRecord[]) {
  const lost = new Set<HTMLElement>();
  const gained = new Set<HTMLElement>();
  for (const { target, attributeName, oldValue } of changes) {
    if (!(target instanceof HTMLElement) || target.classList.contains(ghostClass)) continue;
    const isActive = (value: string | null) => value !== null && activeWhen[attributeName!]!(value);
    const was = isActive(oldValue);
    const is = isActive(target.getAttribute(attributeName!));
    if (was && !is) lost.add(target);
    if (is && !was) gained.add(target);
  }
  for (const next of gained) {
    for (const previous of lost) {
      const container = previous !== next && sharedContainer(previous, next);
      if (!container) continue;
      animateTabSlide(container, previous, next);
      break;
    }
  }
}

/** Returns the closest element around both tabs that is at most two levels above each of them. */
function sharedContainer(previous: HTMLElement, next: HTMLElement): HTMLElement | undefined {
  if (!previous.isConnected || !next.isConnected) return undefined;
  const around = (tab: HTMLElement) => [tab.parentElement, tab.parentElement?.parentElement];
  const nextTo = around(next);
  return around(previous).find((element) => element && nextTo.includes(element)) ?? undefined;
}
