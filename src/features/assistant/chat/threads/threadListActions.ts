import { truncate } from '#base/truncate.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { retry } from '#base/retry.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { projectApi } from '#features/projects/api.ts';
import { isProjectGone } from '#features/projects/failures.ts';
import { chatSessionsApi } from '../api.ts';
import { maxThreadTitleLength } from './maxThreadTitleLength.ts';
import type { ProfileChatSession } from './session.ts';
import { joinedTexts, type WrittenQuestion } from './nextQuestion.ts';
import { activeThread, isUnused, threadsOfProject } from './threadLists.ts';
import { type ChatThread, isAnswering, newChatThread, unansweredTurn } from './thread.ts';
import type { Threads } from './threads.ts';

const timeOf = (time?: string) => Date.parse(time ?? '') || undefined;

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

/** Returns the draft and the unanswered question of a thread, so that they can be moved to another thread. */
const unsentOf = (thread: ChatThread): WrittenQuestion => ({
  ...thread.next,
  text: joinedTexts([unansweredTurn(thread)?.input.display_text ?? '', thread.next.text]),
});

/** Creates the actions that list, rename, archive and delete threads. */
export function threadListActions(threads: Threads, signal: AbortSignal) {
  const { set, get, find, findById, change, remove, renew, unsent, findUnsent, keepForNew } =
    threads;

  /**
   * Merges the listed threads with the known ones. Keeps what the user has changed or deleted since the request, when
   * the threads were as in `asked`.
   */
  const merge = (listed: ProfileChatSession[], asked: ChatThread[]): ChatThread[] => {
    // `asked` may contain a thread twice. Reverse the order, so that the first entry is used.
    const before = new Map(asked.toReversed().map((thread) => [thread.threadId, thread]));
    const latest = new Map(listed.map((thread) => [thread.session_id, thread]));
    return [...latest.values()].flatMap((thread) => {
      const known = findById(thread.session_id);
      const atRequest = before.get(thread.session_id);
      if (atRequest && !known) return [];
      return atRequest && known
        ? withListedSince(thread, atRequest, known)
        : withListed(thread, known);
    });
  };

  async function deleteThread(key: string): Promise<void> {
    const threadId = find(key)?.threadId;
    if (threadId) await chatSessionsApi.deleteChatSession(threadId).catch(ignoreNotFound);
    remove(key);
  }

  /** Moves the drafts of a project that the user can no longer open to a personal thread. */
  async function leaveProject(projectId: string): Promise<void> {
    const ofEarlierPage = newChatThread(projectId);
    set({ threads: [...get().threads, ofEarlierPage] });
    await findUnsent(ofEarlierPage.key);
    // Leave threads with a running answer in place.
    const left = threadsOfProject(get().threads, projectId).filter(
      (thread) => !thread.threadId && !isAnswering(thread),
    );
    for (const thread of left) {
      keepForNew(unsentOf(thread));
      remove(thread.key);
    }
  }

  /** Moves the drafts of projects that were deleted, or from which the user was removed. */
  async function leaveGoneProjects(): Promise<void> {
    const written = get().threads.filter((thread) => !thread.threadId && unsentOf(thread).text);
    const projectIds = [
      ...unsent.projectsLeft(),
      ...written.flatMap(({ projectId }) => projectId ?? []),
    ];
    for (const projectId of new Set(projectIds)) {
      // Leave the active thread in place, because it tells the user why the question can't be sent.
      if (projectId === activeThread(get()).projectId) continue;
      try {
        await projectApi.getProject(projectId);
      } catch (failure) {
        if (isProjectGone(failure)) await leaveProject(projectId);
      }
    }
  }

  return {
    loadThreads: singleFlight(async () => {
      const { threads: known, threadsReady: wereListed } = get();
      const asked = [...known];
      /** Shows each page of the list as it arrives, but only during the first load. */
      const show = (page: ProfileChatSession[]) => {
        if (wereListed) return;
        const listed = merge(page, asked);
        asked.push(...listed);
        const keys = new Set(listed.map(({ key }) => key));
        const others = get().threads.filter(({ key }) => !keys.has(key));
        set({ threadsReady: true, threads: [...others, ...listed] });
      };
      // Read the stored drafts before the request. A draft that is stored later may belong to a new thread, which would
      // look deleted because the list doesn't contain it.
      unsent.readLeft();
      try {
        const all = await retry(() => listThreads(undefined, show), retryDelayAfter, signal);
        const knownBefore = new Set(asked.map(({ threadId }) => threadId));
        const listed = merge(all, asked);
        const keys = new Set(listed.map(({ key }) => key));
        // Keep new threads, which may be missing from the list, and threads with a running answer.
        const isYoung = (thread: ChatThread) =>
          !keys.has(thread.key) &&
          (!thread.threadId || isAnswering(thread) || !knownBefore.has(thread.threadId));
        const threads = [...get().threads.filter(isYoung), ...listed];
        const shown = activeThread(get());
        const left = new Set(threads.map(({ key }) => key));
        const isShownLeft = left.has(shown.key);
        const gone = get().threads.filter(({ key }) => key !== shown.key && !left.has(key));
        set({
          threadsReady: true,
          threadsError: undefined,
          threads: isShownLeft ? threads : [shown, ...threads],
          activeKey: shown.key,
        });
        if (!isShownLeft) renew(shown.key);
        gone.forEach((thread) => keepForNew(unsentOf(thread), thread.projectId));
        void unsent.moveFromDeleted((id) => !findById(id), keepForNew);
        void leaveGoneProjects();
      } catch (failure) {
        set({ threadsReady: true, threadsError: failure });
      }
    }),
    async loadProjectThreads(projectId: string): Promise<void> {
      const { threads: asked } = get();
      const listed = await listThreads(projectId);
      const merged = new Map(
        merge(listed, asked).map((thread) => [thread.key, { ...thread, projectId }]),
      );
      const known = get().threads.map((thread) => merged.get(thread.key) ?? thread);
      set({ threads: [...new Set([...known, ...merged.values()])] });
    },
    /** Shows the new title at once. If the request fails, restores the old title and throws. */
    async renameThread(key: string, wanted: string, { force = false } = {}): Promise<void> {
      const thread = find(key);
      const title = truncate(wanted.trim(), maxThreadTitleLength);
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
    leaveProject,
    /** Shows an unused thread of the project, or creates one. `isFree` can reject an unused thread that has a draft. */
    beginThread(projectId?: string, title = '', isFree = (_unused: ChatThread) => true): void {
      const first = threadsOfProject(get().threads, projectId).find(isUnused);
      if (first) void findUnsent(first.key);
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
