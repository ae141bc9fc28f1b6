import { isRecord } from '#base/isRecord.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';
import { joinedQuestion, joinedTexts, type NextQuestion } from './threads/nextQuestion.ts';
import type { ChatThread } from './threads/thread.ts';

type Texts = Record<string, string>;

const textsIn = (value: unknown) => (isRecord(value) ? value : {}) as Texts;

/** The device has what was written last, in whichever tab; each tab its own words, which come first there. */
const copies = (userId: number) => [
  userRecord('unsentQuestions', textsIn, { userId, part: 'texts' }),
  userRecord('unsentQuestions', textsIn, { userId, inTab: true }),
];

const newPlace = 'new ';

/** A thread that the service doesn't know has another key when the page is loaded again: all that are new share a place. */
const placeOf = ({ threadId, projectId = '' }: ChatThread): string =>
  threadId ?? `${newPlace}${projectId}`;

const filePrefix = 'question ';
const filesAt = (place: string): string => filePrefix + place;

/** What threads have waiting at each place. */
function waitingIn(threads: readonly ChatThread[]) {
  const waiting = new Map<string, { key: string; words: string; files: File[] }>();
  for (const thread of threads) {
    const { text, sent = '', attachments } = thread.next;
    const words = text || sent;
    if (!words && attachments.length === 0) continue;
    const place = placeOf(thread);
    const { key, words: others, files } = waiting.get(place) ?? { key: thread.key, files: [] };
    waiting.set(place, {
      key,
      words: others ? joinedTexts([others, words]) : words,
      files: [...files, ...attachments],
    });
  }
  return waiting;
}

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
  /** What the device has, as far as this page knows. */
  const kept: Texts = {};
  /** The places where an earlier page can have left no more files. */
  const emptied = new Set<string>();

  /** Read once: what other windows write later is theirs. */
  function readLeft(): Texts {
    const userId = currentUserId();
    if (left || userId === undefined) return left ?? {};
    left = Object.assign({}, ...copies(userId).map((copy) => copy.read())) as Texts;
    Object.assign(kept, left);
    const drafts = ownParts('draftFiles', userId).filter((draft) => draft.startsWith(filePrefix));
    withFiles = new Set(drafts.map((draft) => draft.slice(filePrefix.length)));
    return left;
  }

  const placesLeft = () => [...new Set([...Object.keys(readLeft()), ...withFiles])];

  function keepWords(place: string, words: string): void {
    const userId = currentUserId();
    // Nothing takes the place of what nobody has found yet.
    const unfound = readLeft()[place];
    const text = unfound ? joinedTexts([unfound, words]) : words;
    const before = kept[place] ?? '';
    if (userId === undefined || text === before) return;
    kept[place] = text;
    for (const copy of copies(userId)) {
      const { [place]: stored = '', ...others } = copy.read();
      // Another window may have written there since.
      if (!text && stored.trim() !== before.trim()) continue;
      const texts = text ? { ...others, [place]: text } : others;
      if (Object.keys(texts).length > 0) copy.write(texts);
      else copy.remove();
    }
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
        const { words = '', files = [], key } = is.get(place) ?? {};
        const old = was.get(place);
        if (words !== (old?.words ?? '')) keepWords(place, words);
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
      if (text) changeNext(thread.key, (next) => joinedQuestion(next, { text, attachments: [] }));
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
      move: (question: Pick<NextQuestion, 'text' | 'attachments'>) => void,
    ): Promise<void> {
      const places = placesLeft().filter(
        (place) => !place.startsWith(newPlace) && isDeleted(place),
      );
      const text = joinedTexts(places.map((place) => take(place)));
      for (const place of places) keepWords(place, '');
      move({ text, attachments: [] });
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
