import { readReturnTo } from '#features/account/session/returnPath.ts';
import { appRoutes } from '#routing/paths.ts';

/** Returns the page that the user requested before the onboarding, or the home page. */
export function returnTarget(state: unknown): string {
  const path = readReturnTo(state);
  return path.split(/[?#]/)[0] === appRoutes.onboarding ? appRoutes.home : path;
}
