import { hasDatabase } from '#base/hasDatabase.ts';
import { type StoredText, storedText } from '#base/stored.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { sessionDatabase } from './keptSession.ts';
import { sessionKey } from './storedSession.ts';

/** Whoever has never signed in here needs no database. */
const loadDisk = () => import('./textsOnDisk.ts');

/** When the last of these texts was written, as far as local storage remembers. */
const newest = storedText(`${sessionKey}.at`);
const newestTime = () => Number(newest.read() ?? 0);

/** Nobody waits for it, as the page may be about to leave. */
function keepOnDisk(key: string, text?: string): void {
  const at = Math.max(Date.now(), newestTime() + 1);
  newest.write(String(at));
  void loadDisk()
    .then((disk) => disk.keep({ key, text, at }))
    .catch(() => {});
}

/**
 * A text in local storage that outlasts a browser which is killed: that loses what it wrote there in the last minute, but
 * not what a database has.
 */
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

/** A browser may leave a database unanswered for ever, and every call waits for the renewal. */
const patienceMs = 2000;

async function readDisk() {
  return (await hasDatabase(sessionDatabase)) ? (await loadDisk()).readAll() : [];
}

/**
 * Does again in local storage what it has lost, in the same order: other windows look in between. Tells whether there was
 * anything.
 */
export async function restoreLostTexts(): Promise<boolean> {
  // A device that keeps nothing has lost nothing.
  const onDisk = await withSoftTimeout(readDisk(), patienceMs).catch(() => undefined);
  const known = newestTime();
  const lost = (onDisk ?? []).filter(({ at }) => at > known).toSorted((a, b) => a.at - b.at);
  for (const { key, text, at } of lost) {
    if (text === undefined) storedText(key).remove();
    else storedText(key).write(text);
    newest.write(String(at));
  }
  return lost.length > 0;
}
