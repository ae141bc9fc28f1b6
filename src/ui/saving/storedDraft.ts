import { heldLocks, holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';

/**
 * The form or editor to which an unsaved text belongs. With a `name`, each text replaces the previous text with the
 * same name.
 */
export type WordsPlace = { kind: string; name?: string } & Record<string, string | number>;

/** For a text that the next visit offers to the user without comparing it with stored texts. */
export const otherPlace: WordsPlace = { kind: 'other' };

export interface UnsavedWords {
  place: WordsPlace;
  words: string;
}

export interface WordsOnDevice {
  /** Notes that the text has changed. `read` is called after a delay, because reading a long text takes a while. */
  note: (read: () => string) => void;
  /** Stores the noted text at once, for example because the page may be closed. */
  writeNow: () => void;
  /** Deletes the text from this device, because the text has been saved or isn't needed any more. */
  remove: () => void;
}

/** Reading a long text takes longer than a frame, so wait until the user pauses, but at most for `longestWaitMs`. */
const pauseMs = 300;
const longestWaitMs = 3000;

const lockOf = (visit: string): string => `vorlane.visit.${visit}`;

let visit: string = randomUuid();
/**
 * Resolves to a function that releases the lock of this visit. While the lock is held, other pages know that the visit
 * is still active.
 */
let visitLock: Promise<() => void> | undefined;

/** Functions that store texts that were noted, but haven't been read yet. */
const unread = new Set<() => void>();
function writeUnread(): void {
  for (const writeNow of unread) writeNow();
}

function holdVisitLock(): void {
  visitLock ??= holdLock(lockOf(visit));
  visitLock.catch(() => {});
  // Store the text at once if the page is closed before the delay is over.
  window.addEventListener('pagehide', writeUnread);
}
onSessionReset(() => {
  writeUnread();
  visitLock?.then((end) => end()).catch(() => {});
  visitLock = undefined;
  visit = randomUuid();
});

/** Returns undefined for damaged data, so that the other texts can still be read. */
function parseWords(stored: unknown): UnsavedWords | undefined {
  const { place, words } = (stored ?? {}) as Partial<UnsavedWords>;
  return place?.kind && words ? { place, words } : undefined;
}

function wordsAt(place: WordsPlace): WordsOnDevice {
  const userId = accessTokenUserId();
  const name = place.name ?? randomUuid();
  const ownVisit = visit;
  const record = userRecord('unsavedWords', parseWords, { userId, part: `${visit}.${name}` });
  let noted:
    | { read: () => string; since: number; timer: ReturnType<typeof setTimeout> }
    | undefined;

  function takeNoted(): (() => string) | undefined {
    const read = noted?.read;
    clearTimeout(noted?.timer);
    noted = undefined;
    unread.delete(writeNow);
    return read;
  }
  function writeNow(): void {
    const read = takeNoted();
    if (!read) return;
    try {
      const words = read();
      if (words) record.write({ place, words });
      else record.remove();
    } catch {
      // Ignore the error: the editor that contained the text has closed.
    }
  }
  return {
    note(read) {
      // After a sign-out, no text of the user may be stored on this device.
      if (userId === undefined || visit !== ownVisit) return;
      holdVisitLock();
      clearTimeout(noted?.timer);
      const since = noted?.since ?? Date.now();
      const delay = Math.min(pauseMs, since + longestWaitMs - Date.now());
      noted = { read, since, timer: setTimeout(writeNow, delay) };
      unread.add(writeNow);
    },
    writeNow,
    remove() {
      takeNoted();
      record.remove();
    },
  };
}

const nothingKept: WordsOnDevice = { note() {}, writeNow() {}, remove() {} };

/**
 * Stores an unsaved text on this device until the service has saved it, because the page may be closed or crash before.
 * If the place is `null`, nothing is stored.
 */
export const storedDraft = (place: WordsPlace | null): WordsOnDevice =>
  place ? wordsAt(place) : nothingKept;

/** Stores a text on this device at once. Returns the stored draft, so that it can be deleted later. */
export function storeDraft(words: string, place: WordsPlace | null): WordsOnDevice {
  const stored = storedDraft(place);
  stored.note(() => words);
  stored.writeNow();
  return stored;
}

/** Returns texts of the user that weren't saved before their visit ended. */
export async function readAbandonedDrafts(
  userId: number,
): Promise<(UnsavedWords & { remove: () => void })[]> {
  const parts = ownParts('unsavedWords', userId);
  if (parts.length === 0) return [];
  const living = new Set(await heldLocks());
  return parts.flatMap((part) => {
    if (living.has(lockOf(part.split('.')[0]!))) return [];
    const record = userRecord('unsavedWords', parseWords, { userId, part });
    const words = record.read();
    return words ? [{ ...words, remove: record.remove }] : [];
  });
}
