import type { ComponentType } from 'react';
import { type DataRouteObject, generatePath, matchPath } from 'react-router';
import type { SearchWord, TextKey } from '#i18n/keys.ts';
import { routerRoutes, routesTo, useCurrentPath } from './navigation.ts';

/** A page as the router, the frame and the command palette know it before its code has loaded. */
export interface Page {
  /** The path with its parameters, for example `appRoutes.moment(':id')`. */
  path: string;
  /** The title in the browser tab, in the frame and in the command palette. */
  title?: TextKey;
  component: ComponentType & { preload?(): Promise<void> };
  /**
   * The frame around the page. Pages with the "app" frame need a finished onboarding. The "conference" frame is shown
   * only if the user came from within the application.
   */
  frame?: 'app' | 'conference';
  /** Whether the header of the classic frame shows the title on phones. Other pages have a heading of their own. */
  namedByFrame?: boolean;
  /** Whether the page needs a sign-in. Pages with the "app" frame always do. */
  signedIn?: boolean;
  /** Whether the page exists only for organizations with knowledge of their own. */
  enterprise?: boolean;
  /** The path of the page to which the back button leads. The path may contain the parameters of this page. */
  parent?: string;
  /** The label of the back button. The default is "Back". */
  parentLabel?: TextKey;
  parentInNewTab?: boolean;
  /** The parts of the frame that this page hides. */
  without?: readonly ('header' | 'tabs' | 'assistant')[];
  /** Paths with the same key share one page, which stays mounted while the user moves between them. */
  key?: string;
  /**
   * Words that find the page in the command palette, in addition to its title. Pages without `keywords` are not in the
   * palette.
   */
  keywords?: readonly SearchWord[];
}

type PlacedPage = Page & { key: string };

/** The pages that were already found, by path, because searching all routes is slow. */
const found = new Map<string, PlacedPage>();

function findPage(path: string): PlacedPage | undefined {
  const match = routesTo(path)?.at(-1);
  const page = match?.route.handle as Page | undefined;
  if (!page) return undefined;
  const here = (address: string) => generatePath(pathPattern(address), match!.params);
  return {
    ...page,
    path,
    key: page.key ? here(page.key) : path,
    parent: page.parent && here(page.parent),
  };
}

/** Returns the page at a path, with the parameters of the path filled in. */
export function pageAt(path: string): PlacedPage | undefined {
  const page = found.get(path) ?? findPage(path);
  if (page) found.set(path, page);
  return page;
}

export const useCurrentPage = () => pageAt(useCurrentPath());

/** Returns a path in the form that the router expects. The functions in `appRoutes` encode the colon of a parameter. */
export const pathPattern = (address: string): string => decodeURIComponent(address);

/** Returns the path pattern of a page, for example "/moments/:id" for "/moments/12". */
export const patternAt = (path: string): string => routesTo(path)?.at(-1)?.route.path ?? '';

/** Returns the parameters that a path has for a pattern. Undefined if the path doesn't match. */
export const pathParams = (address: string, path: string) =>
  matchPath(pathPattern(address), path)?.params;

export const everyPage = (routes: DataRouteObject[] = routerRoutes()): Page[] =>
  routes.flatMap(({ handle, children }) => (handle ? [handle as Page] : everyPage(children ?? [])));

/** Loads the code of a page before it is opened. Errors are ignored, because opening the page repeats the request. */
export const preloadPage = async (path: string): Promise<void> =>
  pageAt(path)?.component.preload?.();
