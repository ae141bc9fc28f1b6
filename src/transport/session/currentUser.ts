import { actingToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

/** Returns the user as whom an administrator acts in this window. */
export function impersonatedUserId(): number | undefined {
  const token = actingToken();
  return token === undefined ? undefined : accessTokenUserId(token);
}

/**
 * Returns the user whose data this page shows and stores. If an administrator acts as another user, this is the other
 * user.
 */
export const currentUserId = (): number | undefined => accessTokenUserId(actingToken());
