import type { ProfileChatSession } from './session.ts';
import { type ChatThread, isAnswering, newChatThread } from './thread.ts';
import type { Threads } from './threads.ts';

const timeOf = (time?: string) => Date.parse(time ?? '') || undefined;

/** Updates a thread with the data that the service has listed, or creates the thread. */
export function withListed(listed: ProfileChatSession, known?: ChatThread): ChatThread {
  const first = known ?? { ...newChatThread(), key: listed.session_id, historyLoaded: false };
  return {
    ...first,
    threadId: listed.session_id,
    projectId: listed.project_id ?? first.projectId,
    title: listed.title || first.title,
    titleCustomized: listed.title_customized,
    archived: listed.archived,
    countBefore: first.messages.length > 0 ? first.countBefore : listed.message_count,
    createdAt: timeOf(listed.created_at) ?? first.createdAt,
    updatedAt: timeOf(listed.updated_at) ?? first.updatedAt,
  };
}

/** Updates a thread with listed data. Keeps a title or archived state that the user has changed since the request. */
export function withListedSince(
  listed: ProfileChatSession,
  atRequest: ChatThread,
  known: ChatThread,
): ChatThread {
  const merged = withListed(listed, known);
  const { title, titleCustomized, archived } = known;
  const isChanged = title !== atRequest.title || archived !== atRequest.archived;
  return isChanged ? { ...merged, title, titleCustomized, archived } : merged;
}

/**
 * Must be called before a list of threads is requested. The returned functions add the list to the store, but keep what
 * the user has changed or deleted since the request.
 */
export function beginListing({ get, set, findById }: Threads) {
  /** Each thread as it was before the request, or when it was listed first. Shows what the user has changed since. */
  const atRequest = new Map(get().threads.map((thread) => [thread.threadId, thread]));

  /** Returns the thread with its listed data, or undefined if the user has deleted the thread since the request. */
  function mergeListed(listed: ProfileChatSession): ChatThread | undefined {
    const { session_id: threadId } = listed;
    const current = findById(threadId);
    const before = atRequest.get(threadId);
    if (before) return current && withListedSince(listed, before, current);
    const thread = withListed(listed, current);
    atRequest.set(threadId, thread);
    return thread;
  }

  return {
    /** Adds the listed threads in their order, after all others. */
    addListed(listed: ProfileChatSession[]): void {
      // If the list changes between two requests, it can contain a thread twice.
      const latest = new Map(listed.map((thread) => [thread.session_id, thread]));
      const merged = [...latest.values()].flatMap((thread) => mergeListed(thread) ?? []);
      const keys = new Set(merged.map(({ key }) => key));
      set({ threads: [...get().threads.filter(({ key }) => !keys.has(key)), ...merged] });
    },
    /** Returns the threads that were deleted elsewhere, because they are missing from the complete list. */
    missingFrom(all: ProfileChatSession[]): ChatThread[] {
      const listed = new Set(all.map(({ session_id }) => session_id));
      return get().threads.filter(
        (thread) =>
          thread.threadId &&
          !listed.has(thread.threadId) &&
          // The list may lack a thread that has begun since the request.
          atRequest.has(thread.threadId) &&
          !isAnswering(thread),
      );
    },
  };
}
