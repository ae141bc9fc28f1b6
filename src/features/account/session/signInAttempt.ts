import { sessionGuard } from '#transport/session/generation.ts';

let newest = 0;

/** Returns a function that tells whether no other sign-in has started since this call. */
export function attemptGuard(): () => boolean {
  const attempt = newest;
  return () => attempt === newest;
}

/**
 * Returns a function that tells whether the session is still the same and no other sign-in has started since this call.
 */
export function signInGuard(): () => boolean {
  const isNewest = attemptGuard();
  const isSameSession = sessionGuard();
  return () => isNewest() && isSameSession();
}

/**
 * Starts a sign-in, so that all earlier attempts are ignored. The returned function tells whether this attempt is still
 * the newest.
 */
export function beginSignIn(): () => boolean {
  newest += 1;
  return signInGuard();
}
