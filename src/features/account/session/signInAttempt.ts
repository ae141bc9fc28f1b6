import { sessionGuard } from '#transport/session/generation.ts';

let newest = 0;

/** Taken before asynchronous work; tells afterwards whether nobody has begun to sign in since. */
export function attemptGuard(): () => boolean {
  const attempt = newest;
  return () => attempt === newest;
}

/** Taken before asynchronous work; tells afterwards whether neither the session changed nor anybody began to sign in. */
export function signInGuard(): () => boolean {
  const isNewest = attemptGuard();
  const isSameSession = sessionGuard();
  return () => isNewest() && isSameSession();
}

/** Begins to sign in, which overtakes every earlier attempt. Returns the guard of this one. */
export function beginSignIn(): () => boolean {
  newest += 1;
  return signInGuard();
}
