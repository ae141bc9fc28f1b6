import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { truncate } from '#base/truncate.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { chatSessionsApi } from '../api.ts';
import { maxThreadTitleLength } from './maxThreadTitleLength.ts';
import type { ProfileChatSession } from './session.ts';
import { type ChatThread, newChatThread } from './thread.ts';
import { beginListing } from './threadListing.ts';
import { activeThread, isUnused, threadsOfProject } from './threadLists.ts';
import type { Threads } from './threads.ts';

/** Lists all threads, or those of a project, including archived ones. Calls `onPage` after each response. */
const listThreads = (
  projectId?: string,
  onPage?: (listed: ProfileChatSession[]) => void,
): Promise<ProfileChatSession[]> =>
  collectAllPages(async (token) => {
    const page = await chatSessionsApi.listChatSessions(token, projectId, true);
    onPage?.(page.items);
    return page;
  });

/** Creates the actions that list, rename, archive and delete threads. */
export function threadListActions(threads: Threads, signal: AbortSignal) {
  const { set, get, find, change, drop, remove, renew, restoreText } = threads;

  async function deleteThread(key: string): Promise<void> {
    const threadId = find(key)?.threadId;
    if (threadId) await chatSessionsApi.deleteChatSession(threadId).catch(ignoreNotFound);
    remove(key);
  }

  return {
    loadThreads: singleFlight(async () => {
      const { addListed, missingFrom } = beginListing(threads);
      const isFirstLoad = !get().threadsReady;
      const showPage = (page: ProfileChatSession[]) => {
        addListed(page);
        set({ threadsReady: true });
      };
      try {
        const all = await retry(
          () => listThreads(undefined, isFirstLoad ? showPage : undefined),
          retryDelayAfter,
          signal,
        );
        addListed(all);
        set({ threadsReady: true, threadsError: undefined });
        const missing = missingFrom(all);
        const shown = activeThread(get());
        drop(missing.filter((thread) => thread !== shown));
        if (missing.includes(shown)) renew(shown.key);
      } catch (failure) {
        set({ threadsReady: true, threadsError: failure });
      }
    }),
    async loadProjectThreads(projectId: string): Promise<void> {
      const { addListed } = beginListing(threads);
      const listed = await listThreads(projectId);
      addListed(listed.map((thread) => ({ ...thread, project_id: projectId })));
    },
    /** Shows the new title at once. If the request fails, restores the old title and throws. */
    async renameThread(key: string, newTitle: string, { force = false } = {}): Promise<void> {
      const thread = find(key);
      const title = truncate(newTitle.trim(), maxThreadTitleLength);
      if (!thread?.threadId || !title || (title === thread.title && !force)) return;
      change(key, { title, titleCustomized: true });
      try {
        const named = await chatSessionsApi.renameChatSession(thread.threadId, title);
        const { title_customized: titleCustomized, archived } = named;
        change(key, { title: named.title || title, titleCustomized, archived });
      } catch (failure) {
        const { title: before, titleCustomized } = thread;
        if (find(key)?.title === title) change(key, { title: before, titleCustomized });
        throw failure;
      }
    },
    /** Archives or restores the thread at once. If the request fails, undoes this and throws. */
    async setThreadArchived(key: string, archived: boolean): Promise<void> {
      const thread = find(key);
      if (!thread?.threadId || Boolean(thread.archived) === archived) return;
      change(key, { archived });
      try {
        const moved = await chatSessionsApi.setChatSessionArchived(thread.threadId, archived);
        change(key, { archived: moved.archived });
      } catch (failure) {
        if (find(key)?.archived === archived) change(key, { archived: !archived });
        throw failure;
      }
    },
    deleteThread,
    /** Shows an unused thread of the project, or creates one. `isFree` can reject an unused thread that has a draft. */
    beginThread(projectId?: string, title = '', isFree = (_unused: ChatThread) => true): void {
      const first = threadsOfProject(get().threads, projectId).find(isUnused);
      if (first) restoreText(first.key);
      const unused = threadsOfProject(get().threads, projectId).find(
        (thread) => isUnused(thread) && isFree(thread),
      );
      const thread = { ...(unused ?? newChatThread()), failure: undefined, projectId, title };
      const others = get().threads;
      set({
        threads: unused
          ? others.map((each) => (each === unused ? thread : each))
          : [thread, ...others],
        activeKey: thread.key,
      });
    },
  };
}
