import { openChannel } from '#base/openChannel.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { guest, guestChannel } from './guest.ts';
import type { KeptSession } from './keptSession.ts';
import { windowToken } from './windowToken.ts';

/** In milliseconds. Only a window that has crashed does not answer. */
const patience = 3000;

/** A window that a guest opens is theirs, too, and not that of whoever stays signed in on the device. */
export async function joinGuest(): Promise<void> {
  const windows = openChannel(guestChannel);
  const answer = new Promise<KeptSession>((resolve) => {
    windows?.addEventListener('message', ({ data: { session } }) => session && resolve(session));
  });
  windows?.postMessage({ wanted: Number(guest.read()) });
  const session = await withSoftTimeout(answer, patience);
  windows?.close();
  if (session) windowToken.write(session);
  else guest.remove();
}
