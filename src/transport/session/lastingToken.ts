import { hasDatabase } from '#base/hasDatabase.ts';
import { isId } from '#base/isId.ts';
import { storedKeys, storedText } from '#base/stored.ts';
import { type KeptSession, sessionDatabase } from './keptSession.ts';
import { sessionKey, storedSession, storedToken } from './storedSession.ts';
import { windowToken } from './windowToken.ts';

/** Whoever has never signed in here needs no database. */
const loadReplaced = () => import('./replacedTokens.ts');

const noteReplaced = (before?: string, next?: KeptSession): void =>
  void loadReplaced()
    .then((replaced) => replaced.noteReplaced(before, next))
    .catch(() => {});

/** Of a user whom nobody knows yet. Windows of earlier versions keep the session of whoever came last here, too. */
const unnamed = storedSession();
const named = (userId: number) => storedToken(`${sessionKey}.${userId}`);
/** Who was at the device last. */
const latest = storedText(`${sessionKey}.last`);

function placeOf(userId?: number) {
  const [token, owner] = [unnamed.read(), unnamed.owner()];
  if (token && owner !== undefined) {
    unnamed.remove();
    named(owner).write({ token });
    latest.write(String(owner));
  }
  return userId === undefined ? unnamed : named(userId);
}

/** All who stay signed in. */
const owners = (): number[] =>
  storedKeys(`${sessionKey}.`)
    .map((key) => Number(key.slice(sessionKey.length + 1)))
    .filter(isId);

/** Whose session a new window takes up. */
function newestOwner(): number | undefined {
  if (placeOf().read()) return undefined;
  const users = owners();
  return users.find((userId) => String(userId) === latest.read()) ?? users[0];
}

/** From now on a new window takes up this session. */
function lead(session: KeptSession): void {
  latest.write(String(session.userId));
  noteReplaced(undefined, session);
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
    if (session.userId !== undefined) unnamed.remove();
    lead(session);
  },

  /** The user is at the device. */
  bringForward(userId: number): void {
    const token = placeOf(userId).read();
    if (token && latest.read() !== String(userId)) lead({ token, userId });
  },

  /** Puts a token in the place of the one that was spent for it. */
  renew(session: KeptSession, spent?: string): void {
    // Now it is known whose it is.
    if (spent && placeOf().read() === spent) lastingToken.begin(session);
    else placeOf(session.userId).write(session);
    noteReplaced(spent, session);
  },

  remove(userId = newestOwner()): void {
    const place = placeOf(userId);
    const before = place.read();
    place.remove();
    noteReplaced(before);
    const next = newestOwner();
    const token = placeOf(next).read();
    if (token) lead({ token, userId: next });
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
  if (lost && !lastingToken.read() && !windowToken.read()) lastingToken.begin(lost);
}
