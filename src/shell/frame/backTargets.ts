import { buildConfig } from '#base/buildConfig.ts';
import { pageAt } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { navItems } from '../sidebar/classic/navItems.ts';

/** The four places from which everything else is reached. */
export const tabPaths: string[] = navItems.map(({ to }) => to);

/** Where the way back leads; the settings go back to the tab from which they were entered. */
export const parentPath = (path: string, settingsParent?: string): string | undefined =>
  (path === appRoutes.settings && settingsParent) || pageAt(path)?.parent;

/** The tab that a page belongs to, found along the way back. */
export function tabForPath(path: string, settingsParent?: string): string | undefined {
  let current: string | undefined = path;
  while (current && !tabPaths.includes(current)) {
    if (pageAt(current)?.without?.includes('tabs')) return undefined;
    current = parentPath(current, settingsParent);
  }
  return current;
}

/** Whether the page has a header on narrow screens. In the mobile shell only a page with a way back has one. */
export function hasMobileHeader(path: string, target: string = buildConfig.target): boolean {
  if (pageAt(path)?.without?.includes('header')) return false;
  return target !== 'shell' || parentPath(path) !== undefined;
}
