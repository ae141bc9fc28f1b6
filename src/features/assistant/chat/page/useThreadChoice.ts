import { useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { threadPath, threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useChatStore } from '../chatStore.ts';
import { activeSession } from '../threads/sessionLists.ts';
import type { ChatPlace } from '../workspace.ts';

/** Shows other threads where no sidebar leads to them. The address of a page goes along. */
export function useThreadChoice({ kind, projectId }: ChatPlace) {
  const navigate = useNavigate();
  const path = useCurrentPath();

  function takeAddress(): void {
    const address = threadPath(activeSession(useChatStore.getState())) ?? threadsHome(projectId);
    if (kind === 'page' && address !== path) void navigate(address);
  }

  return {
    show(key: string): void {
      useChatStore.getState().switchSession(key);
      takeAddress();
    },
    begin(): void {
      useChatStore.getState().newSession(projectId);
      takeAddress();
      // On a phone the keyboard would cover the page before the user has seen it.
      if (!isNativeShell()) focusComposer();
    },
  };
}
