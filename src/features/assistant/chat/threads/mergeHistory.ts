import { sameInputReferences } from '../input.ts';
import type { loadThread } from './loadThread.ts';
import { storedMessageViews, recoverTurnState } from './storedMessages.ts';
import { type ChatMessageView, type ChatThread, isAnswering } from './thread.ts';
import { withListed } from './threadListing.ts';

export type History = Awaited<ReturnType<typeof loadThread>>;

/** Whether the service has stored a message of this page. It gives its own ids, so this compares the contents. */
const isStoredAs = (onPage: ChatMessageView, stored: ChatMessageView): boolean =>
  onPage.role === stored.role &&
  (onPage.text === stored.text || Boolean(onPage.pending)) &&
  sameInputReferences(onPage.inputReferences, stored.inputReferences);

export const hasSameMessages = (onPage: ChatMessageView[], stored: ChatMessageView[]): boolean =>
  onPage.length === stored.length &&
  onPage.every((message, index) => isStoredAs(message, stored[index]!));

/** Returns the messages of this page that the service hasn't stored yet. */
export function unstoredMessages(
  onPage: ChatMessageView[],
  stored: ChatMessageView[],
): ChatMessageView[] {
  // The last stored messages are the first ones of this page, so find out how many overlap.
  for (let count = Math.min(onPage.length, stored.length); count > 0; count -= 1)
    if (hasSameMessages(onPage.slice(0, count), stored.slice(-count))) return onPage.slice(count);
  return onPage;
}

/** Adds the stored messages to a thread, and keeps what this page has added during the request. */
export function mergeHistory(
  known: ChatThread,
  { thread, messages, proposals }: History,
): ChatThread {
  // The user may ask an older question again, so ignore messages that were stored before this page's first question.
  const storedSince = storedMessageViews(messages.slice(known.countBefore));
  const unstored = unstoredMessages(known.messages, storedSince);
  const isIdle = unstored.length === 0 && !isAnswering(known);
  return {
    ...(thread ? { ...withListed(thread, known), updatedAt: known.updatedAt } : known),
    messages: [...storedMessageViews(messages), ...unstored],
    proposals,
    historyLoaded: true,
    ...(isIdle && recoverTurnState(messages)),
  };
}
