import { useEffect, useEffectEvent, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { threadPath, threadsHome, unsentThreadIn, unsentThreadPath } from '#routing/threadRoute.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatPlace } from '../place.ts';
import type { ChatThread } from '../threads/thread.ts';
import { activeThread, isUnused } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

const chat = useChatStore.getState;

const belongsTo = (thread: ChatThread, projectId = ''): boolean =>
  (thread.projectId ?? '') === projectId;

export interface UrlThread {
  /** Set when the thread from the URL can't be shown. */
  missing: boolean;
  /** Why the thread can't be shown. Undefined if the reason is unknown. */
  failure?: unknown;
  /** Set while the thread is loading. */
  loading: boolean;
  open: () => Promise<void>;
}

/**
 * Shows the thread from the URL. The URL then follows this thread when the service creates it, and when it is deleted on
 * another device. Keep the order of the effects, because each one uses the thread that the previous effect has activated.
 */
export function useThreadRouting(
  { projectId, kind }: ChatPlace,
  /** The id of the thread from the URL. Empty for a new thread. */
  wantedId: string,
): UrlThread {
  const navigate = useNavigate();
  const location = useLocation();
  const thread = useActiveThread();
  /** The thread that the URL has opened. For a new thread, `visit` is the `location.key` with which it was opened. */
  const urlThread = useRef<{ key: string; visit?: string }>(undefined);
  const inWorkspace = kind === 'thread';

  const alignWithProject = useEffectEvent(() => {
    const thread = activeThread(chat());
    if (inWorkspace && wantedId && thread.threadId === wantedId) return;
    if (!belongsTo(thread, projectId)) chat().beginThread(projectId);
  });
  // In a project, also check each thread that becomes active later.
  const alignedKey = projectId && thread.key;
  useEffect(() => alignWithProject(), [projectId, alignedKey]);

  // In the workspace, a URL without a thread shows a new thread, or the one whose question hasn't been sent.
  useEffect(() => {
    const { key: urlKey, visit = location.key } = urlThread.current ?? {};
    urlThread.current = undefined;
    if (!inWorkspace || wantedId) return;
    const unsentKey = unsentThreadIn(location.search);
    const unsentThread = chat().threads.find(({ key }) => key === unsentKey);
    // After `followThread` has added the key to the URL, keep the active thread. It may be another one by now.
    if (unsentThread && unsentKey !== urlKey) chat().showThread(unsentThread.key);
    const thread = activeThread(chat());
    // Show an unsent question again if the user comes back to this page. If the user begins another new thread, show an
    // empty one.
    const isNew = visit === location.key ? !thread.threadId : isUnused(thread) && !thread.failure;
    if (!(unsentThread || isNew) || !belongsTo(thread, projectId)) chat().beginThread(projectId);
    urlThread.current = { key: activeThread(chat()).key, visit: location.key };
  }, [inWorkspace, wantedId, projectId, location.key, location.search]);

  const opened = useLoaded(wantedId || undefined, (signal) => chat().openThread(wantedId, signal));

  const { key, threadId } = thread;
  const isAsked = !thread.isEmpty || thread.preparing;
  /** Updates the URL when its thread gets a first question, is created by the service or is deleted. */
  const followThread = useEffectEvent(() => {
    if (threadId === wantedId) urlThread.current = { key };
    if (key !== urlThread.current?.key) return;
    // A thread that was deleted on another device has no path.
    const path = threadPath(thread) ?? threadsHome(projectId);
    if (path === location.pathname) {
      // With the key in the URL, Back and "Work" find the thread even if the service has created it in the meantime.
      if (!threadId && isAsked && unsentThreadIn(location.search) !== key)
        void navigate(unsentThreadPath(key, projectId), { replace: true });
      return;
    }
    // Outside the workspace, a new thread gets no URL of its own.
    if (threadId && !inWorkspace) return;
    const search = threadId === wantedId ? location.search : '';
    void navigate(path + search, { replace: true });
  });
  useEffect(() => followThread(), [key, threadId, isAsked, wantedId, location.key]);

  const isElsewhere = wantedId !== '' && threadId !== wantedId;
  return {
    loading: isElsewhere && opened.loading,
    missing: isElsewhere && !opened.loading && !opened.value,
    failure: opened.error,
    open: opened.reload,
  };
}
