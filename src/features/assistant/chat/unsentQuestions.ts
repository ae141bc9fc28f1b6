import { currentUserId } from '#transport/session/currentUser.ts';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { ownParts } from '#transport/session/userStorage.ts';
import { readQuestions, writeQuestion } from './storedQuestions.ts';
import {
  joinedQuestion,
  type NextQuestion,
  nothingNext,
  type WrittenQuestion,
} from './threads/nextQuestion.ts';
import type { ChatThread } from './threads/thread.ts';

const newPlace = 'new ';

/**
 * Returns the key under which the question of a thread is stored, called its place in this file. All new threads of a
 * project share one place.
 */
const placeOf = ({ threadId, projectId = '' }: ChatThread): string =>
  threadId ?? `${newPlace}${projectId}`;

const filePrefix = 'question ';
const filesAt = (place: string): string => filePrefix + place;

/** Collects the unsent questions of all threads by their place. `key` is the key of the first thread at the place. */
function waitingIn(threads: readonly ChatThread[]) {
  const waiting = new Map<string, { key: string; question: NextQuestion }>();
  for (const thread of threads) {
    const { text, sent = '', attachments } = thread.next;
    if (!text && !sent && attachments.length === 0) continue;
    const place = placeOf(thread);
    const { key, question } = waiting.get(place) ?? { key: thread.key, question: nothingNext };
    // Without a draft, store the question that was sent last. The references in `next` don't belong to it.
    const written = text ? thread.next : { text: sent, attachments };
    waiting.set(place, { key, question: joinedQuestion(question, written) });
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
  /** The questions of an earlier page that no thread has taken yet, by place. Undefined until they are read. */
  let left: Map<string, NextQuestion> | undefined;
  /** The questions that this page has last read or written, by place. */
  let stored = new Map<string, NextQuestion>();
  /** The places with files of an earlier page that no thread has taken yet. */
  let withFiles = new Set<string>();
  /** The places whose stored files have been read or removed. */
  const emptied = new Set<string>();

  /** Reads the stored questions once. Questions that are stored later belong to other windows. */
  function readLeft(): Map<string, NextQuestion> {
    const userId = currentUserId();
    if (left || userId === undefined) return left ?? new Map();
    left = readQuestions(userId);
    stored = new Map(left);
    const drafts = ownParts('draftFiles', userId).filter((draft) => draft.startsWith(filePrefix));
    withFiles = new Set(drafts.map((draft) => draft.slice(filePrefix.length)));
    return left;
  }

  const placesLeft = () => [...new Set([...readLeft().keys(), ...withFiles])];

  /** Returns the stored question of a place, without its files, and marks it as taken. */
  function take(place: string): WrittenQuestion {
    const question = readLeft().get(place) ?? nothingNext;
    readLeft().delete(place);
    return question;
  }

  /** Stores a question without its files. Keeps a stored question that no thread has taken yet, and adds the new one. */
  function keepQuestion(place: string, question: NextQuestion): void {
    const userId = currentUserId();
    if (userId === undefined) return;
    const all = joinedQuestion(readLeft().get(place) ?? nothingNext, {
      ...question,
      attachments: [],
    });
    const before = stored.get(place) ?? nothingNext;
    if (isSame(all, before)) return;
    stored.set(place, all);
    writeQuestion(userId, place, all, before.text);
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

  return {
    readLeft,
    /** Stores the questions that differ between two states of the threads. */
    keep(before: readonly ChatThread[], now: readonly ChatThread[]): void {
      const waitingBefore = waitingIn(before);
      const waitingNow = waitingIn(now);
      for (const place of new Set([...waitingBefore.keys(), ...waitingNow.keys()])) {
        const { key, question = nothingNext } = waitingNow.get(place) ?? {};
        const old = waitingBefore.get(place)?.question.attachments ?? [];
        keepQuestion(place, question);
        if (isSameList(question.attachments, old)) continue;
        // Read the stored files before they are replaced.
        if (key) void findFiles(place, key);
        keepFiles(place, question.attachments);
      }
    },
    /** Adds to a thread the text, references and files that an earlier page has stored for it. */
    async find(thread: ChatThread): Promise<void> {
      const place = placeOf(thread);
      const question = take(place);
      if (question.text) changeNext(thread.key, (next) => joinedQuestion(next, question));
      await findFiles(place, thread.key);
    },
    /** Removes a question from the draft if an earlier page has already sent it. */
    findSent(thread: ChatThread, question: string): void {
      const place = placeOf(thread);
      const isQuestion = (text = '') => text.trim() === question;
      const sent = isQuestion(readLeft().get(place)?.text) ? take(place).text : undefined;
      changeNext(thread.key, (next) => {
        if (isQuestion(next.text)) return { text: '', sent: next.text };
        return sent ? { sent } : {};
      });
    },
    /** Removes everything that is stored for a deleted thread. */
    forget({ threadId }: ChatThread): void {
      if (!threadId) return;
      take(threadId);
      keepQuestion(threadId, nothingNext);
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
      move(places.map(take).reduce<NextQuestion>(joinedQuestion, nothingNext));
      for (const place of places) keepQuestion(place, nothingNext);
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
