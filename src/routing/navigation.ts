import {
  type RefObject,
  useCallback,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import {
  type DataRouteObject,
  type DataRouter,
  type Location,
  matchRoutes,
  type To,
  useLocation,
  useNavigationType,
} from 'react-router';

let router: DataRouter | undefined;

/** Sets the router, so that code outside components can navigate, too. */
export function navigateThrough(appRouter: DataRouter): DataRouter {
  router = appRouter;
  return appRouter;
}

export const currentLocation = (): Location => router!.state.location;

/** Returns all routes of the application. The `handle` of a route is its `Page`. */
export const routerRoutes = (): DataRouteObject[] => router?.routes ?? [];

/** Returns the routes that match a path, from the outermost route to the route of the page. */
export const routesTo = (path: string) =>
  router?.state.location.pathname === path
    ? router.state.matches
    : matchRoutes(routerRoutes(), path);

interface OpeningOptions {
  replace?: boolean;
  state?: unknown;
  /** Renders the page before the returned promise resolves. Otherwise it may render a little later. */
  flushSync?: boolean;
}

export async function openAppPath(
  path: To,
  { replace = false, state, flushSync }: OpeningOptions = {},
): Promise<void> {
  await router?.navigate(path, { replace, state, flushSync });
}

/** Goes back if the previous page belongs to the application. Otherwise, opens the fallback. */
export function goBackTo(fallback: string): void {
  if (window.history.state?.idx > 0) void router?.navigate(-1);
  else openAppPath(fallback, { replace: true });
}

/** Changes a query parameter without navigating. The new value is restored after Back or a reload. */
export function replaceQueryParam(name: string, value: string): void {
  const address = new URL(window.location.href);
  if (value) address.searchParams.set(name, value);
  else address.searchParams.delete(name);
  window.history.replaceState(window.history.state, '', address);
}

/** Returns a setting that the page keeps in a query parameter, so that Back and a reload restore the setting. */
export function useQueryParam(name: string): [value: string, choose: (value: string) => void] {
  const { key, search } = useLocation();
  const inAddress = () => ({ key, value: new URLSearchParams(search).get(name) ?? '' });
  const [choice, setChoice] = useState(inAddress);
  if (choice.key !== key) setChoice(inAddress);
  const choose = useCallback(
    (value: string) => {
      setChoice((before) => ({ ...before, value }));
      replaceQueryParam(name, value);
    },
    [name],
  );
  return [choice.value, choose];
}

/** Returns the path of the current page, without its query and without slashes at the end. */
export const useCurrentPath = (): string => useLocation().pathname.replace(/\/+$/, '') || '/';

/** Scrolls to the top when a page is opened. After Back, the browser restores the former position. */
export function useScrollToTop(): void {
  const path = useCurrentPath();
  const navigation = useNavigationType();
  const showTop = useEffectEvent(() => {
    if (navigation !== 'POP') window.scrollTo(0, 0);
  });
  useLayoutEffect(() => showTop(), [path]);
}

/** Returns a ref to the current location, for asynchronous work that may end on another page. */
export function useLatestLocation(): RefObject<Location> {
  const location = useLocation();
  const latest = useRef(location);
  useLayoutEffect(() => {
    latest.current = location;
  }, [location]);
  return latest;
}
