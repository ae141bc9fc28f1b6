import { storedText } from '../storage/stored.ts';
import { hooks } from './hooks.ts';
import { openChannel } from './openChannel.ts';

const key = 'vorlane.refresh_token';
const stored = storedText(key, () => window.sessionStorage);
const lasting = storedText(key);
const duplicates = openChannel(key);

function replace(next?: string): void {
  const spent = stored.read();
  if (next) stored.write(next);
  else stored.remove();
  if (spent && spent !== next) duplicates?.postMessage({ spent, next });
}

duplicates?.addEventListener('message', ({ data: { spent, next } }) => {
  if (stored.read() !== spent) return;
  if (next) return stored.write(next);
  stored.remove();
  // The other window may have gone over to a session that is remembered. This one then follows at its next renewal.
  if (!lasting.read()) hooks.signOutToLogin();
});

/**
 * The refresh token of a session that ends with its window. Who duplicates the window copies the token, which works only
 * once: so the two tell each other what became of it.
 */
export const windowToken = {
  read: stored.read,
  write: (token: string) => replace(token),
  remove: () => replace(),
};
