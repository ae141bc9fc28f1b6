import { storedText } from '#base/stored.ts';
import { resetSession } from './generation.ts';
import { hooks } from '#transport/hooks.ts';
import { openChannel } from '#base/openChannel.ts';

const key = 'vorlane.refresh_token';
const stored = storedText(key, () => window.sessionStorage);
const duplicates = openChannel(key);

/** The refresh token of the session that all windows share. */
export const lastingToken = storedText(key);

function tellDuplicates(next?: string): void {
  const spent = stored.read();
  if (spent && spent !== next) duplicates?.postMessage({ spent, next });
}

duplicates?.addEventListener('message', ({ data: { spent, next } }) => {
  if (stored.read() !== spent) return;
  if (next) return stored.write(next);
  stored.remove();
  // The user may have signed in again since, to stay. This window then follows at its next renewal.
  if (lastingToken.read()) return;
  hooks.signOutToLogin();
  // The tokens that are on their way would bring the session back.
  resetSession();
});

/**
 * The refresh token of a session that ends with its window. Who duplicates the window copies the token, which works only
 * once: so the two tell each other what became of it.
 */
export const windowToken = {
  read: stored.read,
  write(token: string): void {
    tellDuplicates(token);
    stored.write(token);
  },
  remove: stored.remove,
};

/** For a sign-out by the user. A duplicate whose session ends in another way learns it from the service, with the reason. */
export const signOutDuplicates = (): void => tellDuplicates();
