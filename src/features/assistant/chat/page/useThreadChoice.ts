import { useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { threadPath, threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatPlace } from '../place.ts';
import { activeThread, threadsOfProject, visibleThreads } from '../threads/threadLists.ts';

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
      // In the phone app, don't open the keyboard, because it would cover the new thread.
      if (!isNativeShell()) focusComposer();
    },
    /** Deletes a thread. If the page shows this thread, the next thread is opened. */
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
