const isUsable = (element: Element) =>
  element.isConnected && !element.matches(':disabled, [inert], [inert] *');

const layers = '[role="dialog"], [role="alertdialog"], [role="menu"]';

/** Returns the element and its ancestors, up to `end`. */
function pathFrom(element: Element, end: Element): HTMLElement[] {
  const path: HTMLElement[] = [];
  for (let at: Element | null = element; at && end.contains(at); at = at.parentElement)
    path.push(at as HTMLElement);
  return path;
}

/** Focuses an element, even if the Tab key can't reach it. Returns whether the element has the focus now. */
function focusOn(element: HTMLElement): boolean {
  if (element.tabIndex < 0) element.tabIndex = -1;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/** How long to wait for other code that may move the focus itself, in milliseconds. */
const gracePeriodMs = 30;

export interface FocusKeeper {
  /** Focuses the heading of a page that the user has opened, unless the page or the user moves the focus elsewhere. */
  awaitHeading: () => void;
  stop: () => void;
}

/**
 * Moves the focus to a surrounding element when the focused element is disabled or removed. Otherwise, keyboard users
 * would have to start again at the top of the page.
 */
export function keepFocus(region: HTMLElement, focused = document.activeElement): FocusKeeper {
  /**
   * The focused element and its ancestors. If they are in a dialog, the elements that had the focus before the dialog
   * opened follow.
   */
  let place: HTMLElement[] = [];
  let outside: HTMLElement[] = [];
  /** The element that has the focus in place of the disabled or removed one. */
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
    // Browsers also fire `focusout` for an element that is being removed, but before it has left the document. So check
    // the element after the event.
    queueMicrotask(() => {
      const left = standIn ?? place[0];
      if (target === left && isUsable(left!) && document.activeElement !== target) forget();
    });
  }
  function findHeading(active: Element | null): boolean {
    const found = region.querySelector<HTMLElement>('main h1');
    // A dialog or menu keeps the focus until it has closed, for example the menu from which the user opened the page.
    if (!found || found.closest('[aria-hidden="true"]') || active?.closest(layers)) return false;
    // If the page has already focused one of its elements, leave the focus there. An element around the heading doesn't
    // count.
    if (active?.closest('main > *') && !active.contains(found)) {
      heading = found;
      return false;
    }
    // While the page is loading, its heading may be hidden and can't take the focus. In that case, search again after
    // the next change.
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
      // An element without a box of its own can't take the focus, so try the next one.
      if (focusOn(next)) return;
    }
  }
  // A page may render its heading again when its data has loaded.
  const isHeadingDue = () => awaitsHeading && !heading?.isConnected;
  function look(): void {
    const isLost = place[0] && (standIn || !isUsable(place[0]));
    if (isLost || isHeadingDue()) timer ??= setTimeout(findPlace, gracePeriodMs);
  }
  const changes = new MutationObserver(look);
  const listening = new AbortController();
  const { signal } = listening;
  region.addEventListener('focusin', ({ target }) => enter(target as Element), { signal });
  region.addEventListener('focusout', leave, { signal });
  // After a key or pointer press, leave the focus where the user has moved it.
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
