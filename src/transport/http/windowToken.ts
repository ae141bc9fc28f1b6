import { storedText } from '../storage/stored.ts';
import { hooks } from './hooks.ts';

const stored = storedText('vorlane.refresh_token', () => window.sessionStorage);

function openChannel(): BroadcastChannel | undefined {
  try {
    return new window.BroadcastChannel('vorlane.refresh_token');
  } catch {
    return undefined;
  }
}

const duplicates = openChannel();

function replace(next?: string): void {
  const spent = stored.read();
  if (next) stored.write(next);
  else stored.remove();
  if (spent && spent !== next) duplicates?.postMessage({ spent, next });
}

duplicates?.addEventListener('message', ({ data: { spent, next } }) => {
  if (stored.read() !== spent) return;
  if (next) stored.write(next);
  else hooks.signOutToLogin();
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
