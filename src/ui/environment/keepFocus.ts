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

/** Focuses what may have no place in the order of the keys, and tells whether it has taken it. */
function focusOn(element: HTMLElement): boolean {
  if (element.tabIndex < 0) element.tabIndex = -1;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/** How long others may take to find a better place for the focus, in milliseconds. */
const courtesy = 30;

export interface FocusKeeper {
  /** Puts the focus on the heading of a page that the user has opened, unless the page or the user puts it elsewhere. */
  awaitHeading: () => void;
  stop: () => void;
}

/**
 * Browsers let go of the focus when what has it is disabled or goes away. It passes to what stood around it, so that the
 * keyboard and the voice of a screen reader go on from there, and back to a button that can be pressed again.
 */
export function keepFocus(region: HTMLElement, focused = document.activeElement): FocusKeeper {
  /** What has the focus, and what is around it, up to the region. In a window, the last place outside follows. */
  let place: HTMLElement[] = [];
  let outside: HTMLElement[] = [];
  /** What has the focus instead. */
  let standIn: HTMLElement | undefined;
  let awaitsHeading = false;
  let heading: HTMLElement | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function forget(): void {
    place = [];
    standIn = undefined;
  }
  function enter(target: Element): void {
    if (target === standIn) return;
    standIn = undefined;
    const layer = target.closest(layers);
    place = pathFrom(target, layer ?? region);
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
  function findHeading(active: Element | null): boolean {
    const found = region.querySelector<HTMLElement>('main h1');
    // What covers the page, as the menu that led here, holds the focus until it has gone.
    if (!found || found.closest('[aria-hidden="true"]') || active?.closest(layers)) return false;
    // What is around the heading has the focus only until the page has come.
    if (active?.closest('main > *') && !active.contains(found)) {
      heading = found;
      return false;
    }
    // Until the page has come, there may be one that is not shown.
    heading = focusOn(found) ? found : null;
    return heading !== null;
  }
  function findPlace(): void {
    timer = undefined;
    const active = document.activeElement;
    if (isHeadingDue() && findHeading(active)) return;
    const [first] = place;
    if (active !== document.body && active !== standIn && active !== first) return;
    for (const next of place.filter(isUsable)) {
      if (next === active) return;
      standIn = next === first ? undefined : next;
      // What has no box of its own refuses it.
      if (focusOn(next)) return;
    }
  }
  // A page may bring its heading anew with what it has loaded.
  const isHeadingDue = () => awaitsHeading && !heading?.isConnected;
  function look(): void {
    const isLost = place[0] && (standIn || !isUsable(place[0]));
    if (isLost || isHeadingDue()) timer ??= setTimeout(findPlace, courtesy);
  }
  const changes = new MutationObserver(look);
  const listening = new AbortController();
  const { signal } = listening;
  region.addEventListener('focusin', ({ target }) => enter(target as Element), { signal });
  region.addEventListener('focusout', leave, { signal });
  // Whoever has gone on meanwhile stays where they are.
  for (const act of ['keydown', 'pointerdown'])
    addEventListener(act, () => (awaitsHeading = false), { signal, capture: true });
  changes.observe(region, {
    childList: true,
    subtree: true,
    attributeFilter: ['disabled', 'inert', 'aria-hidden'],
  });
  if (focused && focused !== document.body) enter(focused);
  look();
  return {
    awaitHeading() {
      awaitsHeading = true;
      heading = null;
      look();
    },
    stop() {
      clearTimeout(timer);
      listening.abort();
      changes.disconnect();
    },
  };
}
