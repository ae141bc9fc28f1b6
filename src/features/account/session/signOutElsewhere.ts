import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { windowUserId } from '#transport/session/tokens.ts';

/** Runs the listener when the user of this window has signed out in another window. */
export function onSignOutElsewhere(listener: () => void): void {
  const lookUp = () => {
    const userId = windowUserId();
    if (userId !== undefined && sessionEnd(userId).read()) listener();
  };
  globalThis.window?.addEventListener('storage', lookUp);
  // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
  // Check at once, too, because the browser may have restored this window with a session that has ended.
  lookUp();
}
