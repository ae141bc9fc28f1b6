import { buildConfig } from '#base/buildConfig.ts';
import { pageAt } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { navItems } from '../sidebar/classic/navItems.ts';

/** Paths of the main tabs. */
export const tabPaths: string[] = navItems.map(({ to }) => to);

/**
 * Returns the path to which the back button leads. For the settings, this is the tab from which the user opened the
 * settings.
 */
export const parentPath = (path: string, settingsParent?: string): string | undefined =>
  (path === appRoutes.settings && settingsParent) || pageAt(path)?.parent;

/** Returns the main tab that a page belongs to, by following the back buttons to the first tab. */
export function tabForPath(path: string, settingsParent?: string): string | undefined {
  let current: string | undefined = path;
  while (current && !tabPaths.includes(current)) {
    if (pageAt(current)?.without?.includes('tabs')) return undefined;
    current = parentPath(current, settingsParent);
  }
  return current;
}

/**
 * Whether the page has a header on narrow screens. In the mobile shell, only pages with a back button have a header.
 */
export function hasMobileHeader(path: string, target: string = buildConfig.target): boolean {
  if (pageAt(path)?.without?.includes('header')) return false;
  return target !== 'shell' || parentPath(path) !== undefined;
}
