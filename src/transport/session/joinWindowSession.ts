import { openChannel } from '#base/openChannel.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { windowUser, windowSessionChannel } from './windowSession.ts';
import type { KeptSession } from './keptSession.ts';
import { windowUserToJoin } from './tokens.ts';
import { windowToken } from './windowToken.ts';

/** Every open window answers by then, unless it has crashed. */
const patienceMs = 3000;

/** The session that a user has in open windows only. */
export async function findWindowSession(userId: number): Promise<KeptSession | undefined> {
  const windows = openChannel(windowSessionChannel);
  const answer = new Promise<KeptSession>((resolve) => {
    // Others may ask for somebody else, and all hear every answer.
    windows?.addEventListener('message', ({ data: { session } }) => {
      if (session?.userId === userId) resolve(session);
    });
  });
  windows?.postMessage({ wanted: userId });
  const session = await withSoftTimeout(answer, patienceMs);
  windows?.close();
  return session;
}

/** A window that a guest opens is theirs, too, and not that of whoever stays signed in on the device. */
export async function joinWindowSession(): Promise<void> {
  const userId = windowUserToJoin();
  if (userId === undefined) return;
  const before = [windowToken.owner(), windowToken.read()];
  const session = await findWindowSession(userId);
  // Somebody may have signed in here meanwhile.
  if (windowToken.owner() !== before[0] || windowToken.read() !== before[1]) return;
  if (session) windowToken.write(session);
  else windowUser.remove();
}
