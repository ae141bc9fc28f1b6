import { readStoredRefreshToken } from '#transport/http/tokens.ts';
import { storedText } from '#transport/storage/stored.ts';

const key = 'vorlane.signed_out_at';

/** Tells the other windows of this browser that the user has signed out. */
export const announceSignOut = (): void => storedText(key).write(new Date().toISOString());

/** Runs the listener when the user signs out in another window, unless this one has a session of its own. */
export function onSignOutElsewhere(listener: () => void): void {
  globalThis.window?.addEventListener('storage', (event) => {
    if (event.key === key && !readStoredRefreshToken()) listener();
  });
}
