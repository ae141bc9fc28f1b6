import { storedText } from '#base/stored.ts';
import { onDuplicateSignOut, windowToken } from '#transport/session/storedTokens.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';

const announced = storedText('vorlane.signed_out_at');
let heard = announced.read();

/** Tells the other windows of this browser that the user has signed out. */
export function announceSignOut(userId?: number): void {
  heard = [new Date().toISOString(), userId].join(' ').trim();
  announced.write(heard);
}

/** Runs the listener when the user signs out in another window that has the same session. */
export function onSignOutElsewhere(listener: () => void): void {
  const listen = () => {
    const newest = announced.read();
    if (newest === heard) return;
    heard = newest;
    const left = Number(newest?.split(' ')[1]);
    const isOthers = left > 0 && left !== (accessTokenUserId() ?? left);
    if (!isOthers && !windowToken.read()) listener();
  };
  onDuplicateSignOut(listener);
  globalThis.window?.addEventListener('storage', listen);
  // A page that the browser kept for the way back was told nothing meanwhile.
  globalThis.window?.addEventListener('pageshow', listen);
}
