import { hasDatabase } from '#base/hasDatabase.ts';
import { type StoredText, storedText } from '#base/stored.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { sessionDatabase } from './keptSession.ts';
import { sessionKey } from './storedSession.ts';

/** Loads the database module only when it is needed. A browser without any sign-in has no such database. */
const loadDisk = () => import('./textsOnDisk.ts');

/** The time of the last change to any text that `lastingText` stores. */
const newest = storedText(`${sessionKey}.at`);
const newestTime = () => Number(newest.read() ?? 0);

/** Copies a change to the database. The caller doesn't wait for this, because the page may be about to close. */
function keepOnDisk(key: string, text?: string): void {
  const at = Math.max(Date.now(), newestTime() + 1);
  newest.write(String(at));
  void loadDisk()
    .then((disk) => disk.keep({ key, text, at }))
    .catch(() => {});
}

/** Returns a text in local storage that survives a crash of the browser, because a database has a copy. */
export function lastingText(key: string): StoredText {
  const stored = storedText(key);
  return {
    read: stored.read,
    write(text) {
      stored.write(text);
      keepOnDisk(key, text);
    },
    remove() {
      stored.remove();
      keepOnDisk(key);
    },
  };
}

/** The timeout for reading the database. Some browsers never answer, and all API requests wait for the result. */
const patienceMs = 2000;

async function readDisk() {
  return (await hasDatabase(sessionDatabase)) ? (await loadDisk()).readAll() : [];
}

/**
 * Restores texts that local storage has lost, in the order of their last changes. Returns whether any text was lost.
 */
export async function restoreLostTexts(): Promise<boolean> {
  // A device that can't store texts has lost none, so ignore the error.
  const onDisk = await withSoftTimeout(readDisk(), patienceMs).catch(() => undefined);
  const newestStored = newestTime();
  const lost = (onDisk ?? []).filter(({ at }) => at > newestStored).toSorted((a, b) => a.at - b.at);
  for (const { key, text, at } of lost) {
    if (text === undefined) storedText(key).remove();
    else storedText(key).write(text);
    newest.write(String(at));
  }
  return lost.length > 0;
}
