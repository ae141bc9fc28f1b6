import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import { toHex } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { type KeptSession, sessionDatabase } from './keptSession.ts';

interface Replaced {
  /** Of the token that was there before; empty for none. A spent one is kept nowhere. */
  digest: string;
  /** What is there instead; nothing after a sign-out. */
  next?: KeptSession;
  at: number;
}

interface Session extends DBSchema {
  replaced: { key: string; value: Replaced };
}

/**
 * A browser that is killed loses what it wrote to local storage in the last minute, but not what a database has. The token
 * that is found there again may have been replaced, and to send it once more would end the session.
 */
const database = createDatabase<Session>({
  name: sessionDatabase,
  version: 2,
  upgrade(opened) {
    // They held the tokens themselves.
    for (const name of opened.objectStoreNames) opened.deleteObjectStore(name);
    opened.createObjectStore('replaced', { keyPath: 'digest' });
  },
});

/** By then local storage has long been written. */
const neededMs = 600_000;

async function digestOf(token = ''): Promise<string> {
  if (!token) return '';
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(token));
  return toHex(new Uint8Array(bytes));
}

/** What has led to the former token leads to the next one, or nowhere after a sign-out. */
const leadOn = (before: string, next?: KeptSession): Promise<void> =>
  database.write(['replaced'], async (stores) => {
    const replaced = stores.objectStore('replaced');
    for (const each of await replaced.getAll()) {
      if (each.at < Date.now() - neededMs) await replaced.delete(each.digest);
      else if (each.next?.token === before) await replaced.put({ ...each, next });
    }
  });

async function note(before: string, next?: KeptSession): Promise<void> {
  const at = Date.now();
  const put = (digest: string) => database.put('replaced', { digest, next, at });
  // After a sign-out nothing leads back to the sign-in before it, even if local storage had no room for its token.
  const ended = next ? undefined : put('');
  await put(await digestOf(before));
  await ended;
  if (before) await leadOn(before, next);
}

/** Notes that one token is kept in place of another. Nobody waits for it, as the page may be about to leave. */
export function noteReplaced(before = '', next?: KeptSession): void {
  if (before !== next?.token) note(before, next).catch(() => {});
}

/** In milliseconds. A browser may leave a database unanswered for ever, and every call waits for the renewal. */
const patience = 2000;

type ReplacedTokens = Map<string, KeptSession | undefined>;

export async function readReplaced(): Promise<ReplacedTokens> {
  const all = database
    .read(['replaced'], (stores) => stores.objectStore('replaced').getAll())
    .catch(() => []);
  const known = (await withSoftTimeout(all, patience)) ?? [];
  return new Map(known.map(({ digest, next }) => [digest, next]));
}

/** The session that is to be used in place of this one, or of none; nothing after a sign-out. */
export async function newestAfter(
  found: KeptSession | undefined,
  replaced: ReplacedTokens,
): Promise<KeptSession | undefined> {
  if (replaced.size === 0) return found;
  const digest = await digestOf(found?.token);
  if (!replaced.has(digest)) return found;
  const next = replaced.get(digest);
  const others = new Map(replaced);
  others.delete(digest);
  return next && newestAfter(next, others);
}
