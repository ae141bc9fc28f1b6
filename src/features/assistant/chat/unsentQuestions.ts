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

/** What a question is about, with its words: another window may write others in the same place. */
type About = References & { words: string };

const byPlaceIn = <Value>(value: unknown) => (isRecord(value) ? value : {}) as ByPlace<Value>;

/** The device has what was written last, in whichever tab; each tab its own words, which come first there. */
const copies = (userId: number) => [
  userRecord('unsentQuestions', byPlaceIn<string>, { userId, part: 'texts' }),
  userRecord('unsentQuestions', byPlaceIn<string>, { userId, inTab: true }),
];
const copiesOfAbout = (userId: number) =>
  [false, true].map((inTab) =>
    userRecord('unsentQuestions', byPlaceIn<About>, { userId, part: 'references', inTab }),
  );

/** Another window may have written there since: nothing is removed but what `isOwn`. */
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

/** A thread that the service doesn't know has another key when the page is loaded again: all that are new share a place. */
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

/** What threads have waiting at each place. */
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
      // What is sent has taken its own along.
      references: text ? joinedReferences(before.references, thread.next) : before.references,
    });
  }
  return waiting;
}

const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

const isSameList = (one: readonly File[], other: readonly File[]): boolean =>
  one.length === other.length && one.every((file, index) => file === other[index]);

/**
 * The questions that the service does not have, as the device keeps them for a page that is loaded anew. Where the user
 * has written nothing since, an earlier page may have left some.
 */
export function unsentQuestions(
  changeNext: (key: string, change: (next: NextQuestion) => Partial<NextQuestion>) => void,
) {
  /** What nobody has found yet, by its place. */
  let left: Texts | undefined;
  /** The places where files wait that nobody has found yet. */
  let withFiles = new Set<string>();
  let leftAbout: ByPlace<About> = {};
  /** What the device has, as far as this page knows. */
  const kept: Texts = {};
  const keptAbout: ByPlace<About> = {};
  /** The places where an earlier page can have left no more files. */
  const emptied = new Set<string>();

  /** Read once: what other windows write later is theirs. */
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

  /** What the words are about that an earlier page has left there. */
  function referencesLeft(place: string, words?: string): References {
    const { words: about, ...references } = leftAbout[place] ?? {};
    return words && about === words ? references : {};
  }

  function keepWords(place: string, words: string, references: References = {}): void {
    const userId = currentUserId();
    if (userId === undefined) return;
    // Nothing takes the place of what nobody has found yet.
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

  // A device that keeps none is no reason to bother anybody.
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

  /** Takes what waits at a place, where it is `wanted`. */
  function take(place: string, isWanted = (_words: string) => true): string {
    const { [place]: words = '' } = readLeft();
    if (!words || !isWanted(words)) return '';
    delete readLeft()[place];
    return words;
  }

  return {
    readLeft,
    /** Brings the device to what the threads have now. */
    keep(before: readonly ChatThread[], now: readonly ChatThread[]): void {
      const was = waitingIn(before);
      const is = waitingIn(now);
      for (const place of new Set([...was.keys(), ...is.keys()])) {
        const { words = '', files = [], references, key } = is.get(place) ?? {};
        const old = was.get(place);
        if (words !== (old?.words ?? '') || !isSame(references, old?.references))
          keepWords(place, words, references);
        if (isSameList(files, old?.files ?? [])) continue;
        // What waits there is read before anything takes its place.
        if (key) void findFiles(place, key);
        keepFiles(place, files);
      }
    },
    /** Gives a thread what an earlier page has left for it. */
    async find(thread: ChatThread): Promise<void> {
      const place = placeOf(thread);
      const text = take(place);
      const question = { text, attachments: [], ...referencesLeft(place, text) };
      if (text) changeNext(thread.key, (next) => joinedQuestion(next, question));
      await findFiles(place, thread.key);
    },
    /** An earlier page has sent this question, and left it in case that it never arrives. */
    findSent(thread: ChatThread, question: string): void {
      const isQuestion = (words: string) => words.trim() === question;
      const left = take(placeOf(thread), isQuestion);
      changeNext(thread.key, (next) => {
        if (isQuestion(next.text)) return { text: '', sent: next.text };
        return left ? { sent: left } : {};
      });
    },
    /** Whoever deletes a thread wants nothing of it back. */
    forget({ threadId }: ChatThread): void {
      if (!threadId) return;
      take(threadId);
      keepWords(threadId, '');
      emptied.add(threadId);
      keepFiles(threadId, []);
    },
    /** Moves what waits in threads that are gone by now. */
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
        // The device has them at their new place by now.
        keepFiles(place, []);
      }
    },
    /** The projects for which an earlier page has left something in new threads. */
    projectsLeft: (): string[] =>
      placesLeft()
        .filter((place) => place.startsWith(newPlace) && place !== newPlace)
        .map((place) => place.slice(newPlace.length)),
  };
}
