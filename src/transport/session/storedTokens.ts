import { storedText } from '#base/stored.ts';
import { newestAfter, noteSuccessor, readSuccessors } from './successors.ts';
import { resetSession } from './generation.ts';
import { hooks } from '#transport/hooks.ts';
import { openChannel } from '#base/openChannel.ts';

const key = 'vorlane.refresh_token';
const stored = storedText(key, () => window.sessionStorage);
const duplicates = openChannel(key);

const shared = storedText(key);

/** The refresh token of the session that all windows share. */
export const lastingToken = {
  read: shared.read,
  write(token: string): void {
    const before = shared.read();
    shared.write(token);
    noteSuccessor(before, token);
  },
  remove(): void {
    const before = shared.read();
    shared.remove();
    noteSuccessor(before);
  },
};

/** Puts the token in its place that has followed on a spent one. */
export function replaceSpentToken(successors: Map<string, string>): void {
  const found = shared.read();
  const newest = found && newestAfter(found, successors);
  if (newest === found) return;
  // Noted anew, as the browser may be killed once more before this is on the disk.
  if (newest) lastingToken.write(newest);
  else lastingToken.remove();
}

/** Brings back the session that local storage has lost altogether. */
export async function restoreLostToken(): Promise<void> {
  const newest = newestAfter(undefined, await readSuccessors());
  if (newest && !shared.read() && !stored.read()) lastingToken.write(newest);
}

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
