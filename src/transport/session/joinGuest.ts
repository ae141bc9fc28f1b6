import { openChannel } from '#base/openChannel.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { guest, guestChannel } from './guest.ts';
import type { KeptSession } from './keptSession.ts';
import { guestToJoin } from './tokens.ts';
import { windowToken } from './windowToken.ts';

/** In milliseconds. Every open window answers by then, unless it has crashed. */
const patience = 3000;

/** The session that a user has in open windows only. */
export async function findGuestSession(userId: number): Promise<KeptSession | undefined> {
  const windows = openChannel(guestChannel);
  const answer = new Promise<KeptSession>((resolve) => {
    // Others may ask for somebody else, and all hear every answer.
    windows?.addEventListener('message', ({ data: { session } }) => {
      if (session?.userId === userId) resolve(session);
    });
  });
  windows?.postMessage({ wanted: userId });
  const session = await withSoftTimeout(answer, patience);
  windows?.close();
  return session;
}

/** A window that a guest opens is theirs, too, and not that of whoever stays signed in on the device. */
export async function joinGuest(): Promise<void> {
  const userId = guestToJoin();
  if (userId === undefined) return;
  const before = [windowToken.owner(), windowToken.read()];
  const session = await findGuestSession(userId);
  // Somebody may have signed in here meanwhile.
  if (windowToken.owner() !== before[0] || windowToken.read() !== before[1]) return;
  if (session) windowToken.write(session);
  else guest.remove();
}
