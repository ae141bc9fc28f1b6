import { isId } from '#base/isId.ts';
import { storedKeys } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';
import { lastingText } from './lastingText.ts';
import { sessionKey, storedSession, storedToken } from './storedSession.ts';

/** Of a user whom nobody knows yet. */
const unnamed = storedSession(lastingText);
const named = (userId: number) => storedToken(lastingText(`${sessionKey}.${userId}`));
/** Who was at the device last. */
const latest = lastingText(`${sessionKey}.last`);

const placeOf = (userId?: number) => (userId === undefined ? unnamed : named(userId));

/** All who stay signed in. */
const owners = (): number[] =>
  storedKeys(`${sessionKey}.`)
    .map((key) => Number(key.slice(sessionKey.length + 1)))
    .filter(isId);

/** Whose session a new window takes up. */
function newestOwner(): number | undefined {
  if (unnamed.read()) return undefined;
  const users = owners();
  return users.find((userId) => String(userId) === latest.read()) ?? users[0];
}

/**
 * The refresh tokens of the sessions that outlast their windows, one for each user of this device. Where it isn't known
 * whose is meant, it is that which a new window takes up.
 */
export const lastingToken = {
  owner: newestOwner,
  owners,
  read: (userId = newestOwner()): string | undefined => placeOf(userId).read(),

  begin(session: KeptSession): void {
    placeOf(session.userId).write(session);
    if (session.userId === undefined) return;
    unnamed.remove();
    latest.write(String(session.userId));
  },

  /** The user is at the device. */
  bringForward(userId: number): void {
    if (placeOf(userId).read() && latest.read() !== String(userId)) latest.write(String(userId));
  },

  /** Puts a token in the place of the one that was spent for it. */
  renew(session: KeptSession, spent?: string): void {
    // Now it is known whose it is.
    if (spent && unnamed.read() === spent) lastingToken.begin(session);
    else placeOf(session.userId).write(session);
  },

  remove: (userId = newestOwner()): void => placeOf(userId).remove(),
};
