import { openChannel } from '#base/openChannel.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { windowUser, windowSessionChannel } from './windowSession.ts';
import type { KeptSession } from './keptSession.ts';
import { windowUserToJoin } from './tokens.ts';
import { windowToken } from './windowToken.ts';

/** Every open window answers within this time, unless it has crashed. */
const patienceMs = 3000;

/** Returns the session of a user who is signed in only in open windows, and not on the whole device. */
export async function findWindowSession(userId: number): Promise<KeptSession | undefined> {
  const windows = openChannel(windowSessionChannel);
  const answer = new Promise<KeptSession>((resolve) => {
    // Check the user's id, because the channel also carries the answers for other new windows.
    windows?.addEventListener('message', ({ data: { session } }) => {
      if (session?.userId === userId) resolve(session);
    });
  });
  windows?.postMessage({ wanted: userId });
  const session = await withSoftTimeout(answer, patienceMs);
  windows?.close();
  return session;
}

/**
 * Takes over the session of the user who used the device last, if only open windows have this session. Otherwise the
 * new window would belong to another user who is signed in on the device.
 */
export async function joinWindowSession(): Promise<void> {
  const userId = windowUserToJoin();
  if (userId === undefined) return;
  const before = [windowToken.owner(), windowToken.read()];
  const session = await findWindowSession(userId);
  // A user may have signed in in this window while it was waiting for the answer.
  if (windowToken.owner() !== before[0] || windowToken.read() !== before[1]) return;
  if (session) windowToken.write(session);
  else windowUser.remove();
}
