import { projectApi } from '#features/projects/api.ts';
import { isProjectGone } from '#features/projects/failures.ts';
import { type Draft, joinTexts } from '../drafts/draft.ts';
import { placeOf, projectOfNewThreads } from '../drafts/savedDrafts.ts';
import { activeThread, threadsOfProject } from './threadLists.ts';
import { type ChatThread, isAnswering, unansweredTurn } from './thread.ts';
import type { Threads } from './threads.ts';

/** Returns the draft and the unanswered question of a thread, so that they can be moved to another thread. */
const unsentOf = (thread: ChatThread): Draft => ({
  ...thread.draft,
  text: joinTexts([unansweredTurn(thread)?.input.display_text ?? '', thread.draft.text]),
});

/**
 * Creates the actions for threads and projects that the user has lost, for example because they were deleted on another
 * device. The drafts of these threads move to other threads.
 */
export function lostThreads({ get, drop, remove, renew, drafts, keepForNew }: Threads) {
  /** Removes threads that were deleted elsewhere, and moves their drafts. Renews the thread that the user sees. */
  function removeMissing(missing: ChatThread[]): void {
    const shown = activeThread(get());
    const hidden = missing.filter((thread) => thread !== shown);
    if (missing.includes(shown)) renew(shown.key);
    for (const thread of hidden) keepForNew(unsentOf(thread), thread.projectId);
    drop(hidden);
  }

  /** Moves the drafts of a project that the user can no longer open to a personal thread. */
  async function leaveProject(projectId: string): Promise<void> {
    // Leave threads with a running answer in place.
    const withoutThreadId = threadsOfProject(get().threads, projectId).filter(
      (thread) => !thread.threadId && !isAnswering(thread),
    );
    for (const thread of withoutThreadId) {
      keepForNew(unsentOf(thread));
      remove(thread.key);
    }
    await drafts.claim(placeOf({ projectId }), (draft) => keepForNew(draft));
  }

  /** Moves the drafts of projects that were deleted, or from which the user was removed. */
  async function leaveGoneProjects(): Promise<void> {
    const written = get().threads.filter((thread) => !thread.threadId && unsentOf(thread).text);
    const projectIds = [
      ...drafts.unclaimedPlaces().flatMap((place) => projectOfNewThreads(place) || []),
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

  return { removeMissing, leaveProject, leaveGoneProjects };
}
