import { impersonatedUserToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

/** Returns the user as whom an administrator acts in this window. */
export function impersonatedUserId(): number | undefined {
  const token = impersonatedUserToken();
  return token === undefined ? undefined : accessTokenUserId(token);
}

/**
 * Returns the user whose data this page shows and stores. During an impersonation, this is the impersonated user, not
 * the administrator.
 */
export const currentUserId = (): number | undefined => accessTokenUserId(impersonatedUserToken());
