import { isId } from '#base/isId.ts';
import { storedKeys, storedText } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';
import { sessionKey, storedSession, storedToken } from './storedSession.ts';

/** The session of a user whose id isn't known yet. */
const unnamed = storedSession(storedText);
const named = (userId: number) => storedToken(storedText(`${sessionKey}.${userId}`));
/** The user who used the device last. */
const latest = storedText(`${sessionKey}.last`);

const placeOf = (userId?: number) => (userId === undefined ? unnamed : named(userId));

/** Returns all users who stay signed in on this device. */
const owners = (): number[] =>
  storedKeys(`${sessionKey}.`)
    .map((key) => Number(key.slice(sessionKey.length + 1)))
    .filter(isId);

/** Returns the user whose session a new window uses. */
function newestOwner(): number | undefined {
  if (unnamed.read()) return undefined;
  const users = owners();
  return users.find((userId) => String(userId) === latest.read()) ?? users[0];
}

/**
 * The refresh tokens of sessions that survive their windows, one for each user of this device. Without a user id,
 * `read` and `remove` use the session that a new window would get.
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

  /** Marks a user as the last one who used the device. */
  markAsLatest(userId: number): void {
    if (placeOf(userId).read() && latest.read() !== String(userId)) latest.write(String(userId));
  },

  /** Replaces a used token by its successor. */
  renew(session: KeptSession, spent?: string): void {
    // The new token contains the user's id, so store it under that id.
    if (spent && unnamed.read() === spent) lastingToken.begin(session);
    else placeOf(session.userId).write(session);
  },

  remove: (userId = newestOwner()): void => placeOf(userId).remove(),
};
