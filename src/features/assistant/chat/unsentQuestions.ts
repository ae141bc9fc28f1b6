import { isSameJson } from '#base/isSameJson.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { questionFiles } from './questionFiles.ts';
import { readQuestions, writeQuestion } from './storedQuestions.ts';
import { type Draft, emptyDraft, joinTexts, mergeDrafts } from './drafts/draft.ts';
import type { ChatThread } from './threads/thread.ts';

const newPlace = 'new ';

/**
 * Returns the place of a thread: the name under which its unsent question is stored. All new threads of a project
 * share one place, because the `key` of a new thread changes when the page is reloaded.
 */
const placeOf = ({ threadId, projectId = '' }: ChatThread): string =>
  threadId ?? `${newPlace}${projectId}`;

/** Collects the unsent questions of all threads by their place. `key` is the key of the first thread at the place. */
function waitingIn(threads: readonly ChatThread[]) {
  const waiting = new Map<string, { key: string; question: Draft }>();
  for (const thread of threads) {
    const { draft, unreceivedText: sent = '' } = thread;
    const { text, attachments } = draft;
    if (!text && !sent && attachments.length === 0) continue;
    const place = placeOf(thread);
    const { key, question } = waiting.get(place) ?? { key: thread.key, question: emptyDraft };
    // Store the last sent question, too, because its request may fail. The moments, document and skill of the draft don't belong to it.
    const written = text
      ? { ...draft, text: joinTexts([sent, text]) }
      : { ...emptyDraft, text: sent, attachments };
    waiting.set(place, { key, question: mergeDrafts(question, written) });
  }
  return waiting;
}

const isSameList = (one: readonly File[], other: readonly File[]): boolean =>
  one.length === other.length && one.every((file, index) => file === other[index]);

/** Stores questions that the service hasn't received, so that a reloaded page can restore them. */
export function unsentQuestions(
  change: (key: string, changes: (now: ChatThread) => Partial<ChatThread>) => void,
) {
  /** The questions of an earlier page that no thread has taken yet, by place. Undefined until they are read. */
  let left: Map<string, Draft> | undefined;
  /** The questions that this page has last read or written, by place. */
  let stored = new Map<string, Draft>();
  const files = questionFiles();

  /** Reads the stored questions once. Questions that are stored later belong to other windows. */
  function readLeft(): Map<string, Draft> {
    const userId = currentUserId();
    if (left || userId === undefined) return left ?? new Map();
    left = readQuestions(userId);
    stored = new Map(left);
    files.findLeft(userId);
    return left;
  }

  const placesLeft = () => [...new Set([...readLeft().keys(), ...files.placesLeft()])];

  /** Returns the stored question of a place, without its files, and marks it as taken. */
  function take(place: string): Draft {
    const question = readLeft().get(place) ?? emptyDraft;
    readLeft().delete(place);
    const userId = currentUserId();
    // Another tab may have sent the question since this page was loaded.
    const isUnsent = userId !== undefined && readQuestions(userId).has(place);
    return isUnsent ? question : emptyDraft;
  }

  /** Stores a question without its files. Keeps a stored question that no thread has taken yet, and adds the new one. */
  function keepQuestion(place: string, question: Draft): void {
    const userId = currentUserId();
    if (userId === undefined) return;
    const all = mergeDrafts(readLeft().get(place) ?? emptyDraft, {
      ...question,
      attachments: [],
    });
    const before = stored.get(place) ?? emptyDraft;
    if (isSameJson(all, before)) return;
    stored.set(place, all);
    writeQuestion(userId, place, all, before.text);
  }

  /** Adds to a thread the files that an earlier page has stored for it. */
  async function restoreFiles(place: string, key: string): Promise<void> {
    const attachments = await files.take(place);
    if (attachments.length > 0)
      change(key, ({ draft }) => ({ draft: mergeDrafts({ ...emptyDraft, attachments }, draft) }));
  }

  return {
    readLeft,
    /** Stores the questions that differ between two states of the threads. */
    keep(before: readonly ChatThread[], now: readonly ChatThread[]): void {
      const waitingBefore = waitingIn(before);
      const waitingNow = waitingIn(now);
      for (const place of new Set([...waitingBefore.keys(), ...waitingNow.keys()])) {
        const { key, question = emptyDraft } = waitingNow.get(place) ?? {};
        const old = waitingBefore.get(place)?.question.attachments ?? [];
        keepQuestion(place, question);
        if (isSameList(question.attachments, old)) continue;
        // Read the stored files before they are replaced.
        if (key) void restoreFiles(place, key);
        files.keep(place, question.attachments);
      }
    },
    /** Adds to a thread the text, references and files that an earlier page has stored for it. */
    async find(thread: ChatThread): Promise<void> {
      const place = placeOf(thread);
      const question = take(place);
      if (question.text)
        change(thread.key, ({ draft }) => ({ draft: mergeDrafts(draft, question) }));
      await restoreFiles(place, thread.key);
    },
    /**
     * Removes a question from the draft if an earlier page has already sent it. Keeps it in `unreceivedText` until the service
     * has received it.
     */
    findSent(thread: ChatThread, question: string, isReceived: boolean): void {
      const place = placeOf(thread);
      const withoutQuestion = (text: string) =>
        `${text.trim()}\n\n`.startsWith(`${question}\n\n`)
          ? text.trim().slice(question.length).trimStart()
          : text;
      const left = take(place);
      const draft = withoutQuestion(left.text);
      if (draft) readLeft().set(place, { ...emptyDraft, ...left, text: draft });
      change(thread.key, ({ draft }) => ({
        draft: { ...draft, text: withoutQuestion(draft.text) },
        unreceivedText: isReceived ? undefined : question,
      }));
    },
    /** Removes everything that is stored for a deleted thread. */
    forget({ threadId }: ChatThread): void {
      if (!threadId) return;
      take(threadId);
      keepQuestion(threadId, emptyDraft);
      void files.forget(threadId);
    },
    /** Passes the stored questions of deleted threads to `move`, which adds them to another thread. */
    async moveFromDeleted(
      isDeleted: (threadId: string) => boolean,
      move: (question: Draft) => void,
    ): Promise<void> {
      const places = placesLeft().filter(
        (place) => !place.startsWith(newPlace) && isDeleted(place),
      );
      move(places.map(take).reduce(mergeDrafts, emptyDraft));
      for (const place of places) keepQuestion(place, emptyDraft);
      for (const place of places) {
        const attachments = await files.take(place);
        if (attachments.length === 0) continue;
        move({ ...emptyDraft, attachments });
        // `move` has stored the files at their new place, so remove them here.
        files.keep(place, []);
      }
    },
    /** Returns the ids of the projects that have stored questions in new threads. */
    projectsLeft: (): string[] =>
      placesLeft()
        .filter((place) => place.startsWith(newPlace) && place !== newPlace)
        .map((place) => place.slice(newPlace.length)),
  };
}
