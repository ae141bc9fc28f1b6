import { hasDatabase } from '#base/hasDatabase.ts';
import { isId } from '#base/isId.ts';
import { openChannel } from '#base/openChannel.ts';
import { storedKeys, storedText } from '#base/stored.ts';
import { type KeptSession, sessionDatabase } from './keptSession.ts';

const key = 'vorlane.refresh_token';
const tab = () => window.sessionStorage;

function storedToken(name: string, storage?: () => Storage) {
  const token = storedText(name, storage);
  return {
    read: token.read,
    write({ token: next }: KeptSession): void {
      token.write(next);
      // On a full device the old token stays, and to send that once more would end the session.
      if (token.read() !== next) token.remove();
    },
    remove: token.remove,
  };
}

function storedSession(storage?: () => Storage) {
  const token = storedToken(key, storage);
  const owner = storedText(`${key}.user`, storage);
  const belongTo = (userId?: number): void =>
    userId === undefined ? owner.remove() : owner.write(String(userId));
  return {
    read: token.read,
    /** Whose session it is; nothing where an earlier version has begun it. */
    owner: (): number | undefined => Number(owner.read()) || undefined,
    belongTo,
    /** The owner comes first: other windows may look in between, and must not take the token for that of another user. */
    write(session: KeptSession): void {
      belongTo(session.userId);
      token.write(session);
    },
    removeToken: token.remove,
    remove(): void {
      token.remove();
      owner.remove();
    },
  };
}

/** Whoever has never signed in here needs no database. */
const loadReplaced = () => import('./replacedTokens.ts');

const noteReplaced = (before?: string, next?: KeptSession): void =>
  void loadReplaced()
    .then((replaced) => replaced.noteReplaced(before, next))
    .catch(() => {});

/** The session that a new window takes up: of whoever has used the device last, and stays signed in. */
const newest = storedSession();
/** That of a user beside whom somebody else stays signed in. */
const earlier = (userId: number) => storedToken(`${key}.${userId}`);

function placeOf(userId?: number) {
  if (userId === undefined) return newest;
  const other = earlier(userId);
  const isNewest = newest.read() ? (newest.owner() ?? userId) === userId : !other.read();
  return isNewest ? newest : other;
}

/** Whoever signed in before them, and has stayed, is the newest once more. */
function putEarlierInPlace(): void {
  const userId = storedKeys(`${key}.`)
    .map((each) => Number(each.slice(key.length + 1)))
    .find(isId);
  const token = userId === undefined ? undefined : earlier(userId).read();
  if (!token) return;
  newest.write({ token, userId });
  earlier(userId!).remove();
}

/**
 * The refresh tokens of the sessions that outlast their windows, one for each user of this device. Where it isn't known
 * whose is meant, it is that which a new window takes up.
 */
export const lastingToken = {
  read: (userId?: number): string | undefined => placeOf(userId).read(),
  owner: newest.owner,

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
    if (place === newest) putEarlierInPlace();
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

const own = storedSession(tab);
const duplicates = openChannel(key);

async function findLostSession(): Promise<KeptSession | undefined> {
  if (!(await hasDatabase(sessionDatabase))) return undefined;
  const { newestAfter, readReplaced } = await loadReplaced();
  return newestAfter(undefined, await readReplaced());
}

/** Brings back the session that local storage has lost altogether. */
export async function restoreLostToken(): Promise<void> {
  const lost = await findLostSession().catch(() => undefined);
  if (lost && !newest.read() && !own.read()) lastingToken.begin(lost);
}

duplicates?.addEventListener('message', ({ data: { spent, next } }) => {
  if (own.read() === spent) own.write({ token: next, userId: own.owner() });
});

/** Whoever has the spent token goes on with the next one. */
export function handOn(spent: string, next: KeptSession): void {
  if (lastingToken.read(next.userId) === spent) lastingToken.renew(next, spent);
  else duplicates?.postMessage({ spent, next: next.token });
}

/**
 * The refresh token of a session that ends with its window. Who duplicates the window copies the token, which works only
 * once: so the two tell each other what has followed on it.
 */
export const windowToken = {
  read: own.read,
  write(session: KeptSession): void {
    const spent = own.read();
    if (spent && spent !== session.token) duplicates?.postMessage({ spent, next: session.token });
    own.write(session);
  },
  remove: own.removeToken,
  /** Whose window it is, whichever session they have in it. */
  owner: own.owner,
  belongTo: own.belongTo,
};
