import { appRoutes } from '#routing/paths.ts';
import { readReturnTo } from '#features/account/session/returnPath.ts';

/** Where the user wanted to go before the questions came up. */
export function returnTarget(state: unknown): string {
  const path = readReturnTo(state);
  return path.split(/[?#]/)[0] === appRoutes.onboarding ? appRoutes.home : path;
}
