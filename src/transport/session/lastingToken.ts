import { hasDatabase } from '#base/hasDatabase.ts';
import { isId } from '#base/isId.ts';
import { storedKeys } from '#base/stored.ts';
import { type KeptSession, sessionDatabase } from './keptSession.ts';
import { sessionKey, storedSession, storedToken } from './storedSession.ts';
import { windowToken } from './windowToken.ts';

/** Whoever has never signed in here needs no database. */
const loadReplaced = () => import('./replacedTokens.ts');

const noteReplaced = (before?: string, next?: KeptSession): void =>
  void loadReplaced()
    .then((replaced) => replaced.noteReplaced(before, next))
    .catch(() => {});

/** The session that a new window takes up: of whoever has used the device last, and stays signed in. */
const newest = storedSession();
/** That of a user beside whom somebody else stays signed in. */
const earlier = (userId: number) => storedToken(`${sessionKey}.${userId}`);

function placeOf(userId?: number) {
  if (userId === undefined) return newest;
  const other = earlier(userId);
  const isNewest = newest.read() ? (newest.owner() ?? userId) === userId : !other.read();
  return isNewest ? newest : other;
}

const earlierUsers = (): number[] =>
  storedKeys(`${sessionKey}.`)
    .map((key) => Number(key.slice(sessionKey.length + 1)))
    .filter(isId);

/**
 * The refresh tokens of the sessions that outlast their windows, one for each user of this device. Where it isn't known
 * whose is meant, it is that which a new window takes up.
 */
export const lastingToken = {
  read: (userId?: number): string | undefined => placeOf(userId).read(),
  owner: newest.owner,
  /** All who stay signed in. */
  owners: () => [newest.owner(), ...earlierUsers()],

  /** Of somebody who stays signed in. Whoever did so before them goes on in the windows that they have. */
  begin(session: KeptSession): void {
    const [token, owner] = [newest.read(), newest.owner()];
    if (token && owner !== undefined) earlier(owner).write({ token, userId: owner });
    if (session.userId !== undefined) earlier(session.userId).remove();
    newest.write(session);
    noteReplaced(undefined, session);
  },

  /** Whether somebody else has used the device since this user, who has stayed signed in as well. */
  isEarlier: (userId: number): boolean => earlier(userId).read() !== undefined,

  /** The user is at the device again. */
  bringForward(userId: number): void {
    const token = earlier(userId).read();
    if (token) lastingToken.begin({ token, userId });
  },

  /** Puts a token in the place of the one that was spent for it. */
  renew(session: KeptSession, spent?: string): void {
    const isNewest = spent !== undefined && newest.read() === spent;
    (isNewest ? newest : placeOf(session.userId)).write(session);
    noteReplaced(spent, session);
  },

  remove(userId?: number): void {
    const place = placeOf(userId);
    const before = place.read();
    place.remove();
    noteReplaced(before);
    const next = place === newest ? earlierUsers()[0] : undefined;
    if (next !== undefined) lastingToken.bringForward(next);
  },
};

/** Reads what has followed on spent tokens. Returns what puts the newest one of a user in its place. */
export async function findReplacement(): Promise<(userId?: number) => Promise<void>> {
  const { newestAfter, readReplaced } = await loadReplaced();
  const replaced = await readReplaced();
  return async (userId) => {
    const token = lastingToken.read(userId);
    if (!token) return;
    const next = await newestAfter({ token, userId }, replaced);
    if (next?.token === token || lastingToken.read(userId) !== token) return;
    // Noted anew, as the browser may be killed once more before this is on the disk.
    if (next) lastingToken.renew(next, token);
    else lastingToken.remove(userId);
  };
}

async function findLostSession(): Promise<KeptSession | undefined> {
  if (!(await hasDatabase(sessionDatabase))) return undefined;
  const { newestAfter, readReplaced } = await loadReplaced();
  return newestAfter(undefined, await readReplaced());
}

/** Brings back the session that local storage has lost altogether. */
export async function restoreLostToken(): Promise<void> {
  const lost = await findLostSession().catch(() => undefined);
  if (lost && !newest.read() && !windowToken.read()) lastingToken.begin(lost);
}
