import { actingToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

/** As whom an administrator acts in this window. */
export function impersonatedUserId(): number | undefined {
  const token = actingToken();
  return token === undefined ? undefined : accessTokenUserId(token);
}

/**
 * Whose data this page shows, and keeps on the device: the user as whom an administrator acts, else whoever is signed in.
 */
export const currentUserId = (): number | undefined => accessTokenUserId(actingToken());
