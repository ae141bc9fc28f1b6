import { preloadPage } from '#routing/pages.ts';
import { toAppPath } from '#routing/paths.ts';

function preloadTarget({ target }: Event): void {
  const link = (target as Element).closest<HTMLAnchorElement>('a[href]');
  if (link?.origin === location.origin) void preloadPage(toAppPath(link.pathname));
}

/** Fetches a page while the user is still on the way to its link. */
export function preloadLinks(signal: AbortSignal): void {
  for (const sign of ['pointerover', 'focusin'])
    document.addEventListener(sign, preloadTarget, { signal });
}
