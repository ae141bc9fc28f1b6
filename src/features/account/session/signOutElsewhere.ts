import { type SessionEnd, sessionEnd } from '#transport/session/sessionEnd.ts';
import { windowUserId } from '#transport/session/tokens.ts';

/** Runs the listener when the user of this window has signed out or deleted the account in another window. */
export function onSignOutElsewhere(listener: (end: SessionEnd) => void): void {
  const lookUp = () => {
    const userId = windowUserId();
    const end = userId === undefined ? undefined : sessionEnd(userId).read();
    if (end) listener(end as SessionEnd);
  };
  globalThis.window?.addEventListener('storage', lookUp);
  // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
  // Check at once, too, because the browser may have restored this window with a session that has ended.
  lookUp();
}
