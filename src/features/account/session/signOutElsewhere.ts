import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';

/** Runs the listener when the user of this window has signed out in another window. */
export function onSignOutElsewhere(listener: (userId: number) => void): void {
  const lookUp = () => {
    const userId = accessTokenUserId();
    if (userId !== undefined && sessionEnd(userId).read()) listener(userId);
  };
  globalThis.window?.addEventListener('storage', lookUp);
  // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
}
