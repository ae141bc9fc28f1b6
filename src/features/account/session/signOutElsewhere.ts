import { storedText } from '#base/stored.ts';
import { onDuplicateSignOut, windowToken } from '#transport/session/storedTokens.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';

const announced = storedText('vorlane.signed_out_at');
let heard = announced.read();

const accountGone = 'deleted';

/** Tells the other windows of this browser that the user has signed out, and whether they can ever come back. */
export function announceSignOut(userId?: number, isAccountGone = false): void {
  heard = [new Date().toISOString(), userId, isAccountGone && accountGone]
    .filter(Boolean)
    .join(' ');
  announced.write(heard);
}

/** Runs the listener when the user signs out in another window that has the same session. */
export function onSignOutElsewhere(listener: (isAccountGone: boolean) => void): void {
  const listen = () => {
    const newest = announced.read();
    if (newest === heard) return;
    heard = newest;
    const [, userId, end] = newest?.split(' ') ?? [];
    const left = Number(userId);
    const isOthers = left > 0 && left !== (accessTokenUserId() ?? left);
    if (!isOthers && !windowToken.read()) listener(end === accountGone);
  };
  onDuplicateSignOut(listener);
  globalThis.window?.addEventListener('storage', listen);
  // A page that the browser kept for the way back was told nothing meanwhile.
  globalThis.window?.addEventListener('pageshow', listen);
}
