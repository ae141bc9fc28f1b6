import { awaitedHeading } from './awaitedHeading.ts';
import { focusOn, layers } from './focusOn.ts';

const isUsable = (element: Element) =>
  element.isConnected && !element.matches(':disabled, [inert], [inert] *, [hidden], [hidden] *');

/** Returns the element and its ancestors, up to `end`. */
function pathFrom(element: Element, end: Element): HTMLElement[] {
  const path: HTMLElement[] = [];
  for (let at: Element | null = element; at && end.contains(at); at = at.parentElement)
    path.push(at as HTMLElement);
  return path;
}

/** How long to wait for other code that may move the focus itself. */
const gracePeriodMs = 30;

export interface FocusKeeper {
  /** Focuses the heading of a page that the user has opened, unless the page or the user moves the focus elsewhere. */
  awaitHeading: () => void;
  stop: () => void;
}

/**
 * Moves the focus to a surrounding element when the focused element is disabled, hidden or removed. Otherwise, keyboard
 * users would have to start again at the top of the page. `path` contains the focused element and its ancestors. If the
 * element has already been removed, the focus moves at once.
 */
export function keepFocus(region: HTMLElement, path: HTMLElement[] = []): FocusKeeper {
  /** The path of the element that had the focus before a dialog opened. Used if the dialog disappears. */
  let pathOutside = path;
  /** The element that has the focus in place of the disabled, hidden or removed one. */
  let standIn: HTMLElement | undefined;
  const heading = awaitedHeading(region);
  let timer: ReturnType<typeof setTimeout> | undefined;

  function forget(): void {
    path = [];
    standIn = undefined;
  }
  function remember(target: Element): void {
    if (target === standIn) return;
    standIn = undefined;
    const layer = target.closest(layers);
    path = pathFrom(target, layer ?? region);
    if (layer) path.push(...pathOutside);
    else pathOutside = path;
  }
  function forgetIfLeft({ target }: FocusEvent): void {
    // Browsers also fire `focusout` for an element that is being removed, but before it has left the document. So check
    // the element after the event.
    queueMicrotask(() => {
      const lostElement = standIn ?? path[0];
      if (target === lostElement && isUsable(lostElement!) && document.activeElement !== target)
        forget();
    });
  }
  function restoreFocus(): void {
    timer = undefined;
    const active = document.activeElement;
    if (heading.isDue() && heading.focus(active)) return;
    const [first] = path;
    // If other code has already moved the focus, leave it there.
    const hasMoved = active !== document.body && active !== standIn && active !== first;
    if (hasMoved) return;
    for (const next of path.filter(isUsable)) {
      if (next === active) return;
      standIn = next === first ? undefined : next;
      // An element without a box of its own can't take the focus, so try the next one.
      if (focusOn(next)) return;
    }
  }
  function checkSoon(): void {
    const isLost = path[0] && (standIn || !isUsable(path[0]));
    if (isLost || heading.isDue()) timer ??= setTimeout(restoreFocus, gracePeriodMs);
  }
  const changes = new MutationObserver(checkSoon);
  const listening = new AbortController();
  const { signal } = listening;
  region.addEventListener('focusin', ({ target }) => remember(target as Element), { signal });
  region.addEventListener('focusout', forgetIfLeft, { signal });
  // After a key or pointer press, leave the focus where the user has moved it.
  for (const act of ['keydown', 'pointerdown'])
    addEventListener(act, heading.end, { signal, capture: true });
  changes.observe(region, {
    childList: true,
    subtree: true,
    attributeFilter: ['disabled', 'hidden', 'inert', 'aria-hidden'],
  });
  checkSoon();
  return {
    awaitHeading() {
      heading.begin();
      checkSoon();
    },
    stop() {
      clearTimeout(timer);
      listening.abort();
      changes.disconnect();
    },
  };
}
