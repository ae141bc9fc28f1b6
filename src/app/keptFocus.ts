import { useCurrentPage } from '#routing/pages.ts';
import type { FocusKeeper } from '#ui/environment/keepFocus.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';

let keeper: Promise<FocusKeeper | undefined> | undefined;

/**
 * Loads `keepFocus` at the first click. Earlier it isn't needed, because the page removes a focused element only after
 * a click.
 */
function loadKeeper(): Promise<FocusKeeper | undefined> {
  // Remember the ancestors now, because the click may remove the focused element before the code has loaded.
  const path: HTMLElement[] = [];
  for (let at = document.activeElement; at && at !== document.body; at = at.parentElement)
    path.push(at as HTMLElement);
  keeper ??= import('#ui/environment/keepFocus.ts').then(
    ({ keepFocus }) => keepFocus(document.body, path),
    // Try again when the next page is opened.
    () => (keeper = undefined),
  );
  return keeper;
}

export function keepFocusOncePressed(): void {
  addEventListener('click', () => void loadKeeper(), { capture: true, once: true });
}

/** Moves the focus to the heading of each page that the user opens, except the first page. */
export function useHeadingFocus(): void {
  useOnChange(useCurrentPage()?.key, () => {
    if (!navigator.userActivation.hasBeenActive) return;
    void loadKeeper().then((focus) => focus?.awaitHeading());
  });
}
