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

/** Lets code outside components go to other pages. */
export function navigateThrough(appRouter: DataRouter): DataRouter {
  router = appRouter;
  return appRouter;
}

/** The address of the page that is shown. */
export const currentLocation = (): Location => router!.state.location;

/** The addresses of the application, with what its features say of their pages. */
export const routerRoutes = (): DataRouteObject[] => router?.routes ?? [];

/** The route that an address leads to, with those around it. To look for one takes a while, but the router knows its own. */
export const routesTo = (path: string) =>
  router?.state.location.pathname === path
    ? router.state.matches
    : matchRoutes(routerRoutes(), path);

interface OpeningOptions {
  replace?: boolean;
  state?: unknown;
  /** Shows the page before the result settles, which else comes a moment earlier. */
  flushSync?: boolean;
}

export async function openAppPath(
  path: To,
  { replace = false, state, flushSync }: OpeningOptions = {},
): Promise<void> {
  await router?.navigate(path, { replace, state, flushSync });
}

/** One step back when the user came from another page of the application, else to the fallback. */
export function goBackTo(fallback: string): void {
  if (window.history.state?.idx > 0) void router?.navigate(-1);
  else openAppPath(fallback, { replace: true });
}

/** Keeps a choice in the address for a way back or a reload, without opening it anew. */
export function replaceQueryParam(name: string, value: string): void {
  const address = new URL(window.location.href);
  if (value) address.searchParams.set(name, value);
  else address.searchParams.delete(name);
  window.history.replaceState(window.history.state, '', address);
}

/** A choice of a page, which is there again on a way back and after a reload. Who opens the page anew begins anew. */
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

/** The path of the page that is shown, without its query and without the slashes that a typed address may end in. */
export const useCurrentPath = (): string => useLocation().pathname.replace(/\/+$/, '') || '/';

/** Shows a page from its top when it is opened. On a way back, the browser returns to where the user was. */
export function useScrollToTop(): void {
  const path = useCurrentPath();
  const navigation = useNavigationType();
  const showTop = useEffectEvent(() => {
    if (navigation !== 'POP') window.scrollTo(0, 0);
  });
  useLayoutEffect(() => showTop(), [path]);
}

/** The address of the page that is shown, also for work that began on an earlier one. */
export function useLatestLocation(): RefObject<Location> {
  const location = useLocation();
  const latest = useRef(location);
  useLayoutEffect(() => {
    latest.current = location;
  }, [location]);
  return latest;
}
