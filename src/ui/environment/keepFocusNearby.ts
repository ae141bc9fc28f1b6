import { focusIfConnected } from './focusReturn.ts';

const isUsable = (element: Element) =>
  element.isConnected && !element.matches(':disabled, [inert], [inert] *');

const layers = '[role="dialog"], [role="alertdialog"], [role="menu"]';

/** An element with all that is around it, as far as the end. */
function pathFrom(element: Element, end: Element): HTMLElement[] {
  const path: HTMLElement[] = [];
  for (let at: Element | null = element; at && end.contains(at); at = at.parentElement)
    path.push(at as HTMLElement);
  return path;
}

/** How long others may take to find a better place for the focus, in milliseconds. */
const courtesy = 30;

/**
 * Browsers let go of the focus when what has it is disabled or goes away. It passes to what stood around it, so that the
 * keyboard and the voice of a screen reader go on from there, and back to a button that can be pressed again.
 */
export function keepFocusNearby(region: HTMLElement): () => void {
  /** What has the focus, and what is around it, up to the region. In a window, the last place outside follows. */
  let place: HTMLElement[] = [];
  let outside: HTMLElement[] = [];
  /** What has the focus instead. */
  let standIn: HTMLElement | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function forget(): void {
    place = [];
    standIn = undefined;
  }
  function enter({ target }: FocusEvent): void {
    if (target === standIn) return;
    standIn = undefined;
    const layer = (target as Element).closest(layers);
    place = pathFrom(target as Element, layer ?? region);
    if (layer) place.push(...outside);
    else outside = place;
  }
  function leave({ target }: FocusEvent): void {
    // Browsers tell it of what goes away, too, and before it has gone.
    queueMicrotask(() => {
      const left = standIn ?? place[0];
      if (target === left && isUsable(left!) && document.activeElement !== target) forget();
    });
  }
  function findPlace(): void {
    timer = undefined;
    const [focused] = place;
    const active = document.activeElement;
    if (active !== document.body && active !== standIn && active !== focused) return;
    for (const next of place.filter(isUsable)) {
      if (next === active) return;
      standIn = next === focused ? undefined : next;
      if (standIn && next.tabIndex < 0) next.tabIndex = -1;
      // What has no box of its own refuses it.
      if (focusIfConnected(next)) return;
    }
  }
  const changes = new MutationObserver(() => {
    if (place[0] && (standIn || !isUsable(place[0]))) timer ??= setTimeout(findPlace, courtesy);
  });
  region.addEventListener('focusin', enter);
  region.addEventListener('focusout', leave);
  changes.observe(region, {
    childList: true,
    subtree: true,
    attributeFilter: ['disabled', 'inert'],
  });
  return () => {
    clearTimeout(timer);
    region.removeEventListener('focusin', enter);
    region.removeEventListener('focusout', leave);
    changes.disconnect();
  };
}
