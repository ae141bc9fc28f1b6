import { hasDatabase } from '#base/hasDatabase.ts';
import { storedText } from '#base/stored.ts';
import { type KeptSession, sessionDatabase } from './keptSession.ts';
import { createListeners } from '#base/listeners.ts';
import { openChannel } from '#base/openChannel.ts';

const key = 'vorlane.refresh_token';
const ownerKey = 'vorlane.refresh_token.user';
const tab = () => window.sessionStorage;

function storedSession(storage?: () => Storage) {
  const token = storedText(key, storage);
  const owner = storedText(ownerKey, storage);
  return {
    read: token.read,
    /** Whose session it is; nothing where an earlier version has begun it. */
    owner: (): number | undefined => Number(owner.read()) || undefined,
    /** The owner comes first: other windows may look in between, and must not take the token for that of another user. */
    write({ token: next, userId }: KeptSession): void {
      if (userId === undefined) owner.remove();
      else owner.write(String(userId));
      token.write(next);
    },
    removeToken: token.remove,
    removeOwner: owner.remove,
  };
}

const shared = storedSession();

/** Whoever has never signed in here needs no database. */
const loadReplaced = () => import('./replacedTokens.ts');

const noteReplaced = (before?: string, next?: KeptSession): void =>
  void loadReplaced()
    .then((replaced) => replaced.noteReplaced(before, next))
    .catch(() => {});

/** The refresh token of the session that all windows share. */
export const lastingToken = {
  read: shared.read,
  owner: shared.owner,
  write(session: KeptSession): void {
    const before = shared.read();
    shared.write(session);
    noteReplaced(before, session);
  },
  remove(): void {
    const before = shared.read();
    shared.removeToken();
    shared.removeOwner();
    noteReplaced(before);
  },
};

/** Reads what has followed on spent tokens. Returns what puts the newest one in its place. */
export async function findReplacement(): Promise<() => Promise<void>> {
  const { newestAfter, readReplaced } = await loadReplaced();
  const replaced = await readReplaced();
  return async () => {
    const token = shared.read();
    if (!token) return;
    const newest = await newestAfter({ token, userId: shared.owner() }, replaced);
    if (newest?.token === token || shared.read() !== token) return;
    // Noted anew, as the browser may be killed once more before this is on the disk.
    if (newest) lastingToken.write(newest);
    else lastingToken.remove();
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
  const newest = await findLostSession().catch(() => undefined);
  if (newest && !shared.read() && !own.read()) lastingToken.write(newest);
}

const signedOut = createListeners<[isAccountGone: boolean]>();

/** Runs the listener when the user signs out in a duplicate of this window, or deletes the account there. */
export const onDuplicateSignOut = signedOut.add;

function tellDuplicates(news: { next?: string; isAccountGone?: boolean }): void {
  const spent = own.read();
  if (spent && spent !== news.next) duplicates?.postMessage({ spent, ...news });
}

duplicates?.addEventListener('message', ({ data: { spent, next, isAccountGone = false } }) => {
  if (own.read() !== spent) return;
  if (next) return own.write({ token: next, userId: own.owner() });
  own.removeToken();
  // The user may have signed in again since, to stay. This window then follows at its next renewal.
  if (!isAccountGone && shared.read() && shared.owner() === own.owner()) return;
  signedOut.tell(isAccountGone);
});

/**
 * The refresh token of a session that ends with its window. Who duplicates the window copies the token, which works only
 * once: so the two tell each other what became of it.
 */
export const windowToken = {
  read: own.read,
  /** Also after the session has ended: the window does not go over to whoever else is signed in on the device. */
  owner: own.owner,
  write(session: KeptSession): void {
    tellDuplicates({ next: session.token });
    own.write(session);
  },
  remove: own.removeToken,
  /** For a window that shares the session of the others again. */
  release(): void {
    own.removeToken();
    own.removeOwner();
  },
};

/** For a sign-out by the user. A duplicate whose session ends in another way learns it from the service, with the reason. */
export const signOutDuplicates = (isAccountGone: boolean): void =>
  tellDuplicates({ isAccountGone });
