import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useProfileStore } from '../profileStore.ts';
import { activeSession } from '../sessionLists.ts';
import type { ChatSessionState } from '../sessionState.ts';
import { threadPath } from '#routing/threadRoute.ts';
import { useActiveThread } from '../useActiveThread.ts';
import type { ChatPlace } from '../workspace.ts';

const chat = useProfileStore.getState;

const belongsTo = (session: ChatSessionState, projectId = ''): boolean =>
  (session.projectId ?? '') === projectId;

/** Whether a session can stand for a new thread: nothing was said in it, or the first words are on their way. */
const isFresh = ({ remoteSessionId, messages, chatting }: ChatSessionState): boolean =>
  !remoteSessionId && (messages.length === 0 || chatting);

interface SessionRouting {
  place: ChatPlace;
  /** The thread that the address names; empty for a new one. */
  sessionId: string;
  /** The list of threads has been loaded. */
  ready: boolean;
}

/**
 * Shows the thread that the address names, and gives a new thread its address once it has one. Answers whether the named
 * thread is missing. The order of the steps matters: each finds what the one before has chosen.
 */
export function useSessionRouting({ place, sessionId, ready }: SessionRouting): boolean {
  const { projectId, shell, compact } = place;
  const navigate = useNavigate();
  const location = useLocation();
  const thread = useActiveThread();
  const homeKey = useRef<string>(undefined);
  const [missingId, setMissingId] = useState<string>();
  const isThread = shell && !compact;

  const alignWithProject = useEffectEvent(() => {
    const session = activeSession(chat());
    if (isThread && sessionId && session.remoteSessionId === sessionId) return;
    if (!belongsTo(session, projectId)) chat().newSession(projectId);
  });
  useEffect(() => alignWithProject(), [projectId, projectId && thread.key]);

  useEffect(() => {
    if (!isThread || sessionId) return;
    const session = activeSession(chat());
    if (!isFresh(session) || !belongsTo(session, projectId)) chat().newSession(projectId);
    homeKey.current = activeSession(chat()).key;
  }, [isThread, sessionId, projectId, location.key]);

  useEffect(() => {
    if (!ready || !sessionId) return undefined;
    let isWanted = true;
    void chat()
      .openRemoteSession(sessionId)
      .then((isOpen) => isWanted && setMissingId(isOpen ? undefined : sessionId));
    return () => {
      isWanted = false;
    };
  }, [ready, sessionId]);

  const { key, remoteSessionId } = thread;
  const followThread = useEffectEvent(() => {
    const isShown = remoteSessionId === sessionId || key === homeKey.current;
    const path = isThread && isShown ? threadPath(thread) : undefined;
    if (path && path !== location.pathname)
      void navigate(path + (sessionId ? location.search : ''), { replace: true });
  });
  useEffect(() => followThread(), [key, remoteSessionId]);

  return missingId !== undefined && missingId === sessionId;
}
