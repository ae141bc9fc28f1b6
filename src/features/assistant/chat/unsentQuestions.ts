import { isRecord } from '#base/isRecord.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';
import {
  joinedQuestion,
  joinedReferences,
  joinedTexts,
  type NextQuestion,
  type References,
  type WrittenQuestion,
} from './threads/nextQuestion.ts';
import type { ChatThread } from './threads/thread.ts';

type ByPlace<Value> = Partial<Record<string, Value>>;
type Texts = ByPlace<string>;

/**
 * The moments, document and skill of a stored question. `words` is the text of the question. If the stored text
 * differs, the references are ignored.
 */
type About = References & { words: string };

const byPlaceIn = <Value>(value: unknown) => (isRecord(value) ? value : {}) as ByPlace<Value>;

/**
 * Returns the two records that hold the texts. All tabs share the first one. The second one belongs to this tab and
 * takes precedence.
 */
const copies = (userId: number) => [
  userRecord('unsentQuestions', byPlaceIn<string>, { userId, part: 'texts' }),
  userRecord('unsentQuestions', byPlaceIn<string>, { userId, inTab: true }),
];
const copiesOfAbout = (userId: number) =>
  [false, true].map((inTab) =>
    userRecord('unsentQuestions', byPlaceIn<About>, { userId, part: 'references', inTab }),
  );

/**
 * Stores a value under the key `place` in all records, or removes it. Removes only values that `isOwn` accepts, because
 * other windows use the same keys.
 */
function writeAt<Value>(
  records: ReturnType<typeof userRecord<ByPlace<Value>>>[],
  place: string,
  value: Value | undefined,
  isOwn: (stored?: Value) => boolean,
): void {
  for (const record of records) {
    const { [place]: stored, ...others } = record.read();
    if (!value && !isOwn(stored)) continue;
    const all = value ? { ...others, [place]: value } : others;
    if (Object.keys(all).length > 0) record.write(all);
    else record.remove();
  }
}

const newPlace = 'new ';

/**
 * Returns the key under which the question of a thread is stored, called its place in this file. All new threads of a
 * project share one place.
 */
const placeOf = ({ threadId, projectId = '' }: ChatThread): string =>
  threadId ?? `${newPlace}${projectId}`;

const filePrefix = 'question ';
const filesAt = (place: string): string => filePrefix + place;

interface Waiting {
  key: string;
  words: string;
  files: File[];
  references: References;
}

/** Collects the unsent questions of all threads by their place. */
function waitingIn(threads: readonly ChatThread[]) {
  const waiting = new Map<string, Waiting>();
  for (const thread of threads) {
    const { text, sent = '', attachments } = thread.next;
    const words = text || sent;
    if (!words && attachments.length === 0) continue;
    const place = placeOf(thread);
    const before = waiting.get(place) ?? { key: thread.key, words: '', files: [], references: {} };
    waiting.set(place, {
      key: before.key,
      words: before.words ? joinedTexts([before.words, words]) : words,
      files: [...before.files, ...attachments],
      // Without a draft, `words` is a question that was already sent. The references in `next` don't belong to it.
      references: text ? joinedReferences(before.references, thread.next) : before.references,
    });
  }
  return waiting;
}

const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

const isSameList = (one: readonly File[], other: readonly File[]): boolean =>
  one.length === other.length && one.every((file, index) => file === other[index]);

/** Stores questions that the service hasn't received, so that a reloaded page can restore them. */
export function unsentQuestions(
  changeNext: (key: string, change: (next: NextQuestion) => Partial<NextQuestion>) => void,
) {
  /** The texts of an earlier page that no thread has taken yet, by place. Undefined until they are read. */
  let left: Texts | undefined;
  /** The places with stored files that no thread has taken yet. */
  let withFiles = new Set<string>();
  let leftAbout: ByPlace<About> = {};
  /** The texts that this page has last read or written, by place. */
  const kept: Texts = {};
  const keptAbout: ByPlace<About> = {};
  /** The places whose stored files have been read or removed. */
  const emptied = new Set<string>();

  /** Reads the stored questions once. Questions that are stored later belong to other windows. */
  function readLeft(): Texts {
    const userId = currentUserId();
    if (left || userId === undefined) return left ?? {};
    left = Object.assign({}, ...copies(userId).map((copy) => copy.read())) as Texts;
    Object.assign(kept, left);
    leftAbout = Object.assign({}, ...copiesOfAbout(userId).map((copy) => copy.read()));
    Object.assign(keptAbout, leftAbout);
    const drafts = ownParts('draftFiles', userId).filter((draft) => draft.startsWith(filePrefix));
    withFiles = new Set(drafts.map((draft) => draft.slice(filePrefix.length)));
    return left;
  }

  const placesLeft = () => [...new Set([...Object.keys(readLeft()), ...withFiles])];

  /** Returns the references that an earlier page has stored at a place, if they belong to the text `words`. */
  function referencesLeft(place: string, words?: string): References {
    const { words: about, ...references } = leftAbout[place] ?? {};
    return words && about === words ? references : {};
  }

  function keepWords(place: string, words: string, references: References = {}): void {
    const userId = currentUserId();
    if (userId === undefined) return;
    // Keep a stored text that no thread has taken yet, and add the new one.
    const unfound = readLeft()[place];
    const text = unfound ? joinedTexts([unfound, words]) : words;
    const before = kept[place] ?? '';
    if (text !== before) {
      kept[place] = text;
      writeAt(copies(userId), place, text, (stored = '') => stored.trim() === before.trim());
    }
    const { moments, document, skill } = joinedReferences(
      referencesLeft(place, unfound),
      references,
    );
    const isAbout = text && (moments.length > 0 || document || skill);
    const about = isAbout ? { words: text, moments, document, skill } : undefined;
    const aboutBefore = keptAbout[place];
    if (isSame(about, aboutBefore)) return;
    keptAbout[place] = about;
    writeAt(copiesOfAbout(userId), place, about, (stored) => isSame(stored, aboutBefore));
  }

  // Ignore a failure, because the user can still send the files.
  const keepFiles = (place: string, files: readonly File[]): void =>
    void keepDraftFiles(filesAt(place), files).catch(() => {});

  async function takeFiles(place: string): Promise<File[]> {
    if (emptied.has(place)) return [];
    emptied.add(place);
    withFiles.delete(place);
    return readDraftFiles(filesAt(place)).catch(() => []);
  }

  async function findFiles(place: string, key: string): Promise<void> {
    const attachments = await takeFiles(place);
    if (attachments.length > 0)
      changeNext(key, (next) => ({ attachments: [...attachments, ...next.attachments] }));
  }

  /** Returns the stored text of a place and marks it as taken, if `isWanted` accepts the text. */
  function take(place: string, isWanted = (_words: string) => true): string {
    const { [place]: words = '' } = readLeft();
    if (!words || !isWanted(words)) return '';
    delete readLeft()[place];
    return words;
  }

  return {
    readLeft,
    /** Stores the questions that differ between two states of the threads. */
    keep(before: readonly ChatThread[], now: readonly ChatThread[]): void {
      const waitingBefore = waitingIn(before);
      const waitingNow = waitingIn(now);
      for (const place of new Set([...waitingBefore.keys(), ...waitingNow.keys()])) {
        const { words = '', files = [], references, key } = waitingNow.get(place) ?? {};
        const old = waitingBefore.get(place);
        if (words !== (old?.words ?? '') || !isSame(references, old?.references))
          keepWords(place, words, references);
        if (isSameList(files, old?.files ?? [])) continue;
        // Read the stored files before they are replaced.
        if (key) void findFiles(place, key);
        keepFiles(place, files);
      }
    },
    /** Adds to a thread the text, references and files that an earlier page has stored for it. */
    async find(thread: ChatThread): Promise<void> {
      const place = placeOf(thread);
      const text = take(place);
      const question = { text, attachments: [], ...referencesLeft(place, text) };
      if (text) changeNext(thread.key, (next) => joinedQuestion(next, question));
      await findFiles(place, thread.key);
    },
    /** Removes a question from the draft if an earlier page has already sent it. */
    findSent(thread: ChatThread, question: string): void {
      const isQuestion = (words: string) => words.trim() === question;
      const left = take(placeOf(thread), isQuestion);
      changeNext(thread.key, (next) => {
        if (isQuestion(next.text)) return { text: '', sent: next.text };
        return left ? { sent: left } : {};
      });
    },
    /** Removes everything that is stored for a deleted thread. */
    forget({ threadId }: ChatThread): void {
      if (!threadId) return;
      take(threadId);
      keepWords(threadId, '');
      emptied.add(threadId);
      keepFiles(threadId, []);
    },
    /** Passes the stored questions of deleted threads to `move`, which adds them to another thread. */
    async moveFromDeleted(
      isDeleted: (threadId: string) => boolean,
      move: (question: WrittenQuestion) => void,
    ): Promise<void> {
      const places = placesLeft().filter(
        (place) => !place.startsWith(newPlace) && isDeleted(place),
      );
      const references = places
        .map((place) => referencesLeft(place, readLeft()[place]))
        .reduce(joinedReferences, {});
      const text = joinedTexts(places.map((place) => take(place)));
      for (const place of places) keepWords(place, '');
      move({ text, attachments: [], ...references });
      for (const place of places) {
        const attachments = await takeFiles(place);
        if (attachments.length === 0) continue;
        move({ text: '', attachments });
        // `move` has stored the files at their new place, so remove them here.
        keepFiles(place, []);
      }
    },
    /** Returns the ids of the projects that have stored questions in new threads. */
    projectsLeft: (): string[] =>
      placesLeft()
        .filter((place) => place.startsWith(newPlace) && place !== newPlace)
        .map((place) => place.slice(newPlace.length)),
  };
}
