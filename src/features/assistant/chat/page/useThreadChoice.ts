import { useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { threadPath, threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread, threadsOfProject, visibleThreads } from '../threads/threadLists.ts';
import type { ChatPlace } from '../place.ts';

/**
 * Returns functions that open, begin and delete threads on pages without a sidebar. They also update the URL of the
 * chat page.
 */
export function useThreadChoice({ kind, projectId }: ChatPlace) {
  const navigate = useNavigate();
  const here = useLatestLocation();

  function updateUrl({ replace = false } = {}): void {
    const address = threadPath(activeThread(useChatStore.getState())) ?? threadsHome(projectId);
    if (kind === 'page' && address !== here.current.pathname) void navigate(address, { replace });
  }

  return {
    show(key: string): void {
      useChatStore.getState().showThread(key);
      updateUrl();
    },
    begin(): void {
      useChatStore.getState().beginThread(projectId);
      updateUrl();
      // In the phone app, the keyboard would cover the new thread before the user has seen it.
      if (!isNativeShell()) focusComposer();
    },
    /** Deletes a thread. If the page shows this thread, its URL changes to that of the next one. */
    async remove(key: string): Promise<void> {
      const { deleteThread, beginThread } = useChatStore.getState();
      const wasShown = activeThread(useChatStore.getState()).key === key;
      const { pathname } = here.current;
      await deleteThread(key);
      if (!wasShown || here.current.pathname !== pathname) return;
      const now = useChatStore.getState();
      // If the next thread in the store is archived or belongs to another project, show a new thread instead.
      const listed = threadsOfProject(visibleThreads(now), projectId);
      if (!listed.includes(activeThread(now))) beginThread(projectId);
      updateUrl({ replace: true });
    },
  };
}
