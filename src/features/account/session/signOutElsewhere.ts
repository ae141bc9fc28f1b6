import { type SessionEnd, sessionEnd } from '#transport/session/sessionEnd.ts';
import { windowUserId } from '#transport/session/tokens.ts';

/** Runs the listener in a window whose user has left the device in another one, as soon as it can know. */
export function onSignOutElsewhere(listener: (end: SessionEnd) => void): void {
  const lookUp = () => {
    const userId = windowUserId();
    const end = userId === undefined ? undefined : sessionEnd(userId).read();
    if (end) listener(end as SessionEnd);
  };
  globalThis.window?.addEventListener('storage', lookUp);
  // A page that the browser kept for the way back was told nothing meanwhile.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
  // The browser may have opened it again, with the session that it had.
  lookUp();
}
