import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import { withinTime } from '#base/withinTime.ts';

/** Which refresh token has taken the place of which. An empty text stands for none. */
interface Successor {
  before: string;
  next: string;
  at: number;
}

interface Session extends DBSchema {
  successors: { key: string; value: Successor };
}

/**
 * A browser that is killed loses what it wrote to local storage in the last minute, but not what a database has. The token
 * that is found there again may have been replaced, and to send it once more would end the session.
 */
const database = createDatabase<Session>({
  name: 'vorlane-session',
  version: 1,
  upgrade: (opened) => void opened.createObjectStore('successors', { keyPath: 'before' }),
});

/** By then local storage has long been written. */
const neededMs = 600_000;

const forgetOld = (): Promise<void> =>
  database.write(['successors'], async (stores) => {
    const successors = stores.objectStore('successors');
    for (const { before, at } of await successors.getAll())
      if (at < Date.now() - neededMs) await successors.delete(before);
  });

/** Notes that one token is kept in place of another. It waits for nothing, as the page may be about to leave. */
export function noteSuccessor(before = '', next = ''): void {
  if (next && before === next) return;
  const put = (from: string) => database.put('successors', { before: from, next, at: Date.now() });
  // After a sign-out nothing leads back to the sign-in before it, even if local storage had no room for its token.
  const spent = next ? [before] : [before, ''];
  Promise.all(spent.map(put))
    .then(forgetOld)
    .catch(() => {});
}

/** In milliseconds. A browser may leave a database unanswered for ever, and every call waits for the renewal. */
const patience = 2000;

export async function readSuccessors(): Promise<Map<string, string>> {
  const all = database
    .read(['successors'], (stores) => stores.objectStore('successors').getAll())
    .catch(() => []);
  const known = (await withinTime(all, patience)) ?? [];
  return new Map(known.map(({ before, next }) => [before, next]));
}

/** The token that is to be used in place of this one, or of none; nothing after a sign-out. */
export function newestAfter(token = '', successors: Map<string, string>): string | undefined {
  const seen = new Set<string>();
  let newest = token;
  while (!seen.has(newest) && successors.has(newest)) {
    seen.add(newest);
    newest = successors.get(newest)!;
  }
  return (!seen.has(newest) && newest) || undefined;
}
