import { isSameJson } from '#base/isSameJson.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import type { ChatThread } from '../threads/thread.ts';
import { type Draft, emptyDraft, joinTexts, mergeDrafts, withoutQuestion } from './draft.ts';
import { readDrafts, readFiles, removeFromTab, writeDraft, writeFiles } from './storedDrafts.ts';

const newThreadsPrefix = 'new ';

/**
 * Returns the place of a thread: the name under which the device stores its draft. All new threads of a project share
 * one place, because the `key` of a new thread changes when the page is reloaded.
 */
export const placeOf = ({
  threadId,
  projectId = '',
}: Pick<ChatThread, 'threadId' | 'projectId'>): string =>
  threadId ?? `${newThreadsPrefix}${projectId}`;

/** Returns the project id if this is the place of new threads, or an empty text if they are personal. */
export const projectOfNewThreads = (place: string): string | undefined =>
  place.startsWith(newThreadsPrefix) ? place.slice(newThreadsPrefix.length) : undefined;

/** Returns what a reloaded page must restore: the draft, and before it the last question until the service has it. */
function unsentDraft({ draft, unreceivedText = '' }: ChatThread): Draft {
  if (draft.text) return { ...draft, text: joinTexts([unreceivedText, draft.text]) };
  // The moments, document and skill were attached after the last question was sent.
  return { ...emptyDraft, text: unreceivedText, attachments: draft.attachments };
}

const isSameList = (one: readonly File[], other: readonly File[]): boolean =>
  one.length === other.length && one.every((file, index) => file === other[index]);

/**
 * Stores the drafts of all threads on this device, and hands over those that earlier pages have stored. `addFiles` adds
 * stored files to a draft. The signal is aborted at the end of the session, because drafts belong to one user.
 */
export function savedDrafts(
  currentThreads: () => readonly ChatThread[],
  addFiles: (key: string, files: File[]) => void,
  signal: AbortSignal,
) {
  /** The drafts of earlier pages that no thread has claimed yet, by place. Undefined until they are read. */
  let unclaimed: Map<string, Draft> | undefined;
  /** What this page has last read or written, by place. */
  let saved = new Map<string, Draft>();
  /** The places whose stored files this page has read. Later files there are its own. */
  const placesRead = new Set<string>();

  const userOfSession = () => (signal.aborted ? undefined : currentUserId());

  /** Reads the stored drafts only once, because those that are stored later belong to other windows. */
  function unclaimedDrafts(): Map<string, Draft> {
    const userId = userOfSession();
    if (userId === undefined) return new Map();
    if (!unclaimed) {
      unclaimed = readDrafts(userId);
      saved = new Map(unclaimed);
    }
    return unclaimed;
  }

  async function claimFiles(place: string, add: (files: File[]) => void): Promise<void> {
    if (placesRead.has(place)) return;
    placesRead.add(place);
    const attachments = await readFiles(place);
    if (attachments.length === 0) return;
    saved.set(place, { ...(saved.get(place) ?? emptyDraft), attachments });
    add(attachments);
    save(place);
  }

  /** Stores the drafts of all threads at a place, if they have changed. Keeps what no thread has claimed yet. */
  function save(place: string): void {
    const userId = userOfSession();
    if (userId === undefined) return;
    const earlier = unclaimedDrafts().get(place) ?? emptyDraft;
    const threads = currentThreads().filter((thread) => placeOf(thread) === place);
    const draft = mergeDrafts(earlier, threads.map(unsentDraft).reduce(mergeDrafts, emptyDraft));
    const before = saved.get(place) ?? emptyDraft;
    saved.set(place, draft);
    if (!isSameJson({ ...draft, attachments: [] }, { ...before, attachments: [] }))
      writeDraft(userId, place, draft, before.text);
    if (isSameList(draft.attachments, before.attachments)) return;
    // Read the stored files before they are replaced. Another window may have stored some since this page was loaded.
    const owner = threads.find((thread) => thread.draft.attachments.length > 0);
    if (owner) void claimFiles(place, (files) => addFiles(owner.key, files));
    writeFiles(place, draft.attachments);
  }

  /** Returns the text that an earlier page has stored, with its references. Returns it only once. */
  function takeText(place: string): Draft {
    const draft = unclaimedDrafts().get(place);
    unclaimedDrafts().delete(place);
    // Another tab may have sent the text since this page was loaded.
    const isUnsent = draft?.text && readDrafts(userOfSession()!).get(place)?.text;
    return isUnsent ? draft : emptyDraft;
  }

  return {
    save,
    unclaimedPlaces: (): string[] => [...unclaimedDrafts().keys()],
    /** Passes what an earlier page has stored to `add`: the text at once, and then the files. */
    async claim(place: string, add: (draft: Draft) => void): Promise<void> {
      if (userOfSession() === undefined) return;
      const draft = takeText(place);
      if (draft.text) add(draft);
      save(place);
      await claimFiles(place, (attachments) => add({ ...emptyDraft, attachments }));
    },
    /** Removes the stored text of a draft that another window has sent. */
    forgetSent(place: string): void {
      const userId = userOfSession();
      if (userId === undefined) return;
      // Without this entry, `save` leaves the records that all tabs share to the window that has sent the text.
      saved.delete(place);
      removeFromTab(userId, place);
    },
    /** Removes a question that an earlier page has already sent from the text that no thread has claimed yet. */
    removeSent(place: string, question: string): void {
      const draft = takeText(place);
      const text = withoutQuestion(draft.text, question);
      if (text) unclaimedDrafts().set(place, { ...draft, text });
      save(place);
    },
  };
}
