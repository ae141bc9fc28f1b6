import { focusOn, layers } from './focusOn.ts';

/**
 * Focuses the heading of a page that the user has opened, so that screen readers read it out. The page may load its
 * heading later, so call `focus` after each change of the page while `isDue` returns true.
 */
export function awaitedHeading(region: HTMLElement) {
  let isAwaited = false;
  /** The heading that has had the focus, or that the page has left out by focusing another element. */
  let done: HTMLElement | undefined;
  return {
    begin(): void {
      isAwaited = true;
      done = undefined;
    },
    /** Must be called when the user moves the focus. */
    end(): void {
      isAwaited = false;
    },
    /** A page may render its heading again when its data has loaded. The new heading then needs the focus, too. */
    isDue: () => isAwaited && !done?.isConnected,
    /** `active` is the focused element. Returns whether the heading has the focus now. */
    focus(active: Element | null): boolean {
      const heading = region.querySelector<HTMLElement>('main h1');
      if (!heading || heading.closest('[aria-hidden="true"]')) return false;
      // A dialog or menu keeps the focus until it has closed, for example the menu from which the user opened the page.
      if (active?.closest(layers)) return false;
      // If the page has already focused one of its elements, leave the focus there. An element around the heading
      // doesn't count.
      if (active?.closest('main > *') && !active.contains(heading)) {
        done = heading;
        return false;
      }
      // While the page is loading, its heading may be hidden and can't take the focus.
      done = focusOn(heading) ? heading : undefined;
      return done !== undefined;
    },
  };
}
