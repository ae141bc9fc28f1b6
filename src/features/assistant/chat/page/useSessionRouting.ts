import { useEffect, useEffectEvent, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { threadPath } from '#routing/threadRoute.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useChatStore } from '../chatStore.ts';
import { activeSession } from '../threads/sessionLists.ts';
import type { ChatSessionState } from '../threads/sessionState.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import type { ChatPlace } from '../workspace.ts';

const chat = useChatStore.getState;

const belongsTo = (session: ChatSessionState, projectId = ''): boolean =>
  (session.projectId ?? '') === projectId;

/** Whether a thread can stand for a new one: nothing was said in it, or the first words are on their way. */
const isFresh = ({ remoteSessionId, messages, chatting }: ChatSessionState): boolean =>
  !remoteSessionId && (messages.length === 0 || chatting);

export interface NamedThread {
  /** The thread that the address names cannot be shown. */
  missing: boolean;
  /** It is on its way. */
  awaited: boolean;
  open: () => Promise<void>;
}

/**
 * Shows the thread that the address names, and gives a new thread its address once it has one. The order of the steps
 * matters: each finds what the one before has chosen.
 */
export function useSessionRouting(
  { projectId, kind }: ChatPlace,
  /** Empty for a new thread. */
  sessionId: string,
): NamedThread {
  const navigate = useNavigate();
  const location = useLocation();
  const thread = useActiveThread();
  /** The new thread, and the visit that it was made for. */
  const home = useRef<{ key: string; visit: string }>(undefined);
  const hasAddress = kind === 'thread';

  const alignWithProject = useEffectEvent(() => {
    const session = activeSession(chat());
    if (hasAddress && sessionId && session.remoteSessionId === sessionId) return;
    if (!belongsTo(session, projectId)) chat().newSession(projectId);
  });
  const alignedKey = projectId && thread.key;
  useEffect(() => alignWithProject(), [projectId, alignedKey]);

  useEffect(() => {
    if (!hasAddress) return;
    if (sessionId) {
      home.current = undefined;
      return;
    }
    const session = activeSession(chat());
    // Whoever comes back finds the question that could not be sent. Asked for once more, the thread is a new one.
    const comesBack = !home.current || home.current.visit === location.key;
    const isNew = comesBack ? !session.remoteSessionId : isFresh(session);
    if (!isNew || !belongsTo(session, projectId)) chat().newSession(projectId);
    home.current = { key: activeSession(chat()).key, visit: location.key };
  }, [hasAddress, sessionId, projectId, location.key]);

  const opened = useLoaded(sessionId || undefined, (signal) =>
    chat().openRemoteSession(sessionId, signal),
  );

  const { key, remoteSessionId } = thread;
  const nameThread = useEffectEvent(() => {
    const isShown = remoteSessionId === sessionId || key === home.current?.key;
    const path = hasAddress && isShown ? threadPath(thread) : undefined;
    if (path && path !== location.pathname)
      void navigate(path + (sessionId ? location.search : ''), { replace: true });
  });
  useEffect(() => nameThread(), [key, remoteSessionId]);

  const isElsewhere = sessionId !== '' && remoteSessionId !== sessionId;
  return {
    awaited: isElsewhere && opened.loading,
    missing: isElsewhere && !opened.loading && !opened.value,
    open: opened.reload,
  };
}
