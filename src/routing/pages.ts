import type { ComponentType } from 'react';
import { type DataRouteObject, generatePath, matchPath } from 'react-router';
import type { SearchWord, TextKey } from '#i18n/keys.ts';
import { routerRoutes, routesTo, useCurrentPath } from './navigation.ts';

/** All that the application knows of a page without loading it. */
export interface Page {
  /** Its address; what varies in it stands there by name, as in `appRoutes.moment(':id')`. */
  path: string;
  /** Names it in the browser, in the frame and in the command palette. */
  title?: TextKey;
  component: ComponentType & { preload?(): Promise<void> };
  /**
   * Whether the application frame surrounds it: always, which makes it a page for users who have finished the onboarding,
   * or only for whoever came from within the application.
   */
  frame?: 'app' | 'conference';
  /** On phones, the header of the classic frame shows its title. Other pages begin with a title of their own. */
  namedByFrame?: boolean;
  /** Only for whoever is signed in, as every page of the application frame is. */
  signedIn?: boolean;
  /** Only for organizations that look after knowledge of their own. */
  enterprise?: boolean;
  /** The page above it, to which the way back leads; with what varies in it by the same names. */
  parent?: string;
  /** Names the way back, if it is not simply "Back". */
  parentLabel?: TextKey;
  parentInNewTab?: boolean;
  /** What the frame leaves out around it. */
  without?: readonly ('header' | 'tabs' | 'assistant')[];
  /** Addresses with the same key show one page, which goes on while the user moves between them. */
  key?: string;
  /** The command palette offers the page, and finds it by these words besides its title. */
  keywords?: readonly SearchWord[];
}

type PlacedPage = Page & { key: string };

/** To find a page among all takes a while, and the frame asks for the same ones again and again. */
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

/** The page at a path of the application, with the addresses as they are there. */
export function pageAt(path: string): PlacedPage | undefined {
  const page = found.get(path) ?? findPage(path);
  if (page) found.set(path, page);
  return page;
}

export const useCurrentPage = () => pageAt(useCurrentPath());

/** The form in which the router reads an address: the functions that make it also encode the names in it. */
export const pathPattern = (address: string): string => decodeURIComponent(address);

/** The address of the page at a path, with names in place of what varies in it. */
export const patternAt = (path: string): string => routesTo(path)?.at(-1)?.route.path ?? '';

/** What a path has in the places that an address leaves open by name; nothing for a path that it does not fit. */
export const pathParams = (address: string, path: string) =>
  matchPath(pathPattern(address), path)?.params;

/** Every page of the application. */
export const everyPage = (routes: DataRouteObject[] = routerRoutes()): Page[] =>
  routes.flatMap(({ handle, children }) => (handle ? [handle as Page] : everyPage(children ?? [])));

/** Fetches a page before it is shown. What fails here fails again then, and is dealt with there. */
export const preloadPage = async (path: string): Promise<void> =>
  pageAt(path)?.component.preload?.();
