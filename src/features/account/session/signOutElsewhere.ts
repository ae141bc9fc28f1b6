import { storedText } from '#base/stored.ts';
import { type SessionEnd, sessionEnd } from '#transport/session/sessionEnd.ts';
import { readStoredRefreshToken, windowUserId } from '#transport/session/tokens.ts';

/** Where windows that have been open since an earlier version tell of a sign-out, and hear of one: when, and whose. */
const formerKey = 'vorlane.signed_out_at';

/** Ends the session of a user in all windows of this device. */
export function announceEnd(userId: number, end: SessionEnd): void {
  sessionEnd(userId).write(end);
  storedText(formerKey).write(`${new Date().toISOString()} ${userId}`);
}

/** Runs the listener in a window whose user has left the device in another one, as soon as it can know. */
export function onSignOutElsewhere(listener: (end: SessionEnd) => void): void {
  const lookUp = () => {
    const userId = windowUserId();
    const end = userId === undefined ? undefined : sessionEnd(userId).read();
    if (end) listener(end as SessionEnd);
  };
  const hearFormer = ({ key, newValue }: StorageEvent) => {
    if (key !== formerKey || !newValue) return;
    const [, userId = windowUserId()] = newValue.split(' ');
    // Whoever has a token has come back since, or was not meant.
    if (Number(userId) === windowUserId() && !readStoredRefreshToken()) listener('signedOut');
  };
  globalThis.window?.addEventListener('storage', lookUp);
  globalThis.window?.addEventListener('storage', hearFormer);
  // A page that the browser kept for the way back was told nothing meanwhile.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
  // The browser may have opened it again, with the session that it had.
  lookUp();
}
