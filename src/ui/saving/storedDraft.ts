import { heldLocks, holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/** Where words belong that are being written. What has a name is there once in a visit. */
export type WordsPlace = { kind: string; name?: string } & Record<string, string | number>;

export interface UnsavedWords {
  place: WordsPlace;
  words: string;
}

export interface WordsOnDevice {
  /** The words have changed. They are read after a moment, for that takes a while. */
  note: (read: () => string) => void;
  /** Reads what was noted: nobody knows how long the page still lives. */
  keepNow: () => void;
  /** They are saved, or nobody needs them any more. */
  remove: () => void;
}

/** Reading a long text takes longer than a frame, so that this waits until the user pauses, but not for ever. */
const pause = 300;
const longestWait = 3000;

const lockOf = (visit: string): string => `vorlane.visit.${visit}`;

let visit: string = randomUuid();
/** Others can tell whether a visit still lasts by a lock that ends with its page, or with its session. */
let announced: Promise<() => void> | undefined;

/** What keeps the words that were noted and not read yet. */
const unread = new Set<() => void>();
function keepUnread(): void {
  for (const keepNow of unread) keepNow();
}

function announceVisit(): void {
  announced ??= holdLock(lockOf(visit));
  announced.catch(() => {});
  // Whoever closes the page in the middle of a word is not asked to wait.
  window.addEventListener('pagehide', keepUnread);
}
onSessionReset(() => {
  keepUnread();
  announced?.then((end) => end()).catch(() => {});
  announced = undefined;
  visit = randomUuid();
});

/** One that is damaged must not keep the others from being found. */
function parseWords(stored: unknown): UnsavedWords | undefined {
  const { place, words } = (stored ?? {}) as Partial<UnsavedWords>;
  return place?.kind && words ? { place, words } : undefined;
}

function wordsAt(place: WordsPlace): WordsOnDevice {
  const userId = currentUserId();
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
    unread.delete(keepNow);
    return read;
  }
  function keepNow(): void {
    try {
      const words = takeNoted()?.();
      if (words) record.write({ place, words });
    } catch {
      // What they are read from has gone.
    }
  }
  return {
    note(read) {
      // Whoever has signed out wants to leave nothing here.
      if (userId === undefined || visit !== ownVisit) return;
      announceVisit();
      clearTimeout(noted?.timer);
      const since = noted?.since ?? Date.now();
      const delay = Math.min(pause, since + longestWait - Date.now());
      noted = { read, since, timer: setTimeout(keepNow, delay) };
      unread.add(keepNow);
    },
    keepNow,
    remove() {
      takeNoted();
      record.remove();
    },
  };
}

const nothingKept: WordsOnDevice = { note() {}, keepNow() {}, remove() {} };

/**
 * Keeps words on the device until they are saved: a page can be closed or killed while they are on their way. Words that
 * have no place are not kept.
 */
export const storedDraft = (place?: WordsPlace): WordsOnDevice =>
  place ? wordsAt(place) : nothingKept;

/** The words of a user that were never saved, because their visit ended first. */
export async function wordsLeftBehind(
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
