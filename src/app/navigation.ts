import { useLocation, type DataRouter } from 'react-router';

let router: DataRouter;

/** Lets code outside components go to other pages. */
export function navigateThrough(appRouter: DataRouter): DataRouter {
  router = appRouter;
  return appRouter;
}

export function openAppPath(path: string, { replace = false } = {}): void {
  void router.navigate(path, { replace });
}

/** One step back when the user came from another page of the application, else to the fallback. */
export function goBackTo(fallback: string): void {
  if (window.history.state?.idx > 0) void router.navigate(-1);
  else openAppPath(fallback, { replace: true });
}

/** The path of the page that is shown, without its query. */
export const useCurrentPath = (): string => useLocation().pathname;
