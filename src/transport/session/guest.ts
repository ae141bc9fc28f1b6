import { openChannel } from '#base/openChannel.ts';
import { storedText } from '#base/stored.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptSession } from './keptSession.ts';
import { windowToken } from './windowToken.ts';

/** Who was at the device last, where their session ends with their windows. */
const guest = storedText('vorlane.guest');
const windows = openChannel('vorlane.guest');

const ownSession = (): KeptSession | undefined => {
  const token = windowToken.read();
  return token ? { token, userId: windowToken.owner() } : undefined;
};

windows?.addEventListener('message', ({ data: { wanted } }) => {
  const session = ownSession();
  if (wanted && session?.userId === wanted) windows.postMessage({ session });
});

/** Somebody is at this window. */
export function noteGuest(): void {
  const userId = ownSession()?.userId;
  const noted = guest.read();
  if (userId === undefined) return void (noted && guest.remove());
  if (noted !== String(userId)) guest.write(String(userId));
}

// Their windows may all be closed by the next start. Whoever is still at one is noted again.
globalThis.window?.addEventListener('pagehide', guest.remove);

/** In milliseconds. Only a window that has crashed does not answer. */
const patience = 3000;

/** A window that a guest opens is theirs, too, and not that of whoever stays signed in on the device. */
export async function joinGuest(): Promise<void> {
  const wanted = Number(guest.read());
  if (!wanted || !windows || windowToken.owner() !== undefined) return;
  const answer = new Promise<KeptSession>((resolve) => {
    windows.addEventListener('message', ({ data: { session } }) => session && resolve(session));
  });
  windows.postMessage({ wanted });
  const session = await withSoftTimeout(answer, patience);
  if (session) windowToken.write(session);
  else guest.remove();
}
