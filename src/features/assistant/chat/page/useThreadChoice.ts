import { useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { threadPath, threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread, threadsOfProject, visibleThreads } from '../threads/threadLists.ts';
import type { ChatPlace } from '../place.ts';

/** Shows other threads where no sidebar leads to them. The address of a page goes along. */
export function useThreadChoice({ kind, projectId }: ChatPlace) {
  const navigate = useNavigate();
  const here = useLatestLocation();

  function takeAddress({ replace = false } = {}): void {
    const address = threadPath(activeThread(useChatStore.getState())) ?? threadsHome(projectId);
    if (kind === 'page' && address !== here.current.pathname) void navigate(address, { replace });
  }

  return {
    show(key: string): void {
      useChatStore.getState().showThread(key);
      takeAddress();
    },
    begin(): void {
      useChatStore.getState().beginThread(projectId);
      takeAddress();
      // On a phone the keyboard would cover the page before the user has seen it.
      if (!isNativeShell()) focusComposer();
    },
    /** The address of a deleted thread leads nowhere: the page takes that of the thread that it shows then. */
    async remove(key: string): Promise<void> {
      const { deleteThread, beginThread } = useChatStore.getState();
      const wasShown = activeThread(useChatStore.getState()).key === key;
      const { pathname } = here.current;
      await deleteThread(key);
      if (!wasShown || here.current.pathname !== pathname) return;
      const now = useChatStore.getState();
      // The next thread may be put away, or belong to another project.
      const listed = threadsOfProject(visibleThreads(now), projectId);
      if (!listed.includes(activeThread(now))) beginThread(projectId);
      takeAddress({ replace: true });
    },
  };
}
