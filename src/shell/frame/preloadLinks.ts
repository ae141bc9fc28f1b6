import { preloadPage } from '#routing/pages.ts';
import { toAppPath } from '#routing/paths.ts';

function preloadTarget({ target }: Event): void {
  const link = (target as Element).closest<HTMLAnchorElement>('a[href]');
  if (link?.origin === location.origin) void preloadPage(toAppPath(link.pathname));
}

/** Loads a page as soon as the user points at a link to it, or focuses the link. */
export function preloadLinks(signal: AbortSignal): void {
  for (const sign of ['pointerover', 'focusin'])
    document.addEventListener(sign, preloadTarget, { signal });
}
