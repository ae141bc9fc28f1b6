import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { unsentThreadIn } from '#routing/threadRoute.ts';
import type { ChatPlace } from '../place.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

/** Attaches the meeting that another page has chosen for this thread. */
export function usePendingMeeting({ kind, projectId }: ChatPlace, threadId: string) {
  const path = useCurrentPath();
  const { search } = useLocation();
  const thread = useActiveThread();
  const pending = useWorkspaceMeetingStore((meetings) => meetings.pending);
  // While the user was away, the service may have created the thread, whose URL still has only its key.
  const isInUrl = (thread.threadId ?? '') === threadId || thread.key === unsentThreadIn(search);
  const isMeant =
    kind === 'thread' &&
    pending?.pathname === path &&
    isInUrl &&
    (thread.projectId ?? '') === (projectId ?? '');
  const meeting = isMeant ? pending.meeting : undefined;
  useEffect(() => {
    if (meeting) useWorkspaceMeetingStore.getState().setThreadMeeting(thread.key, meeting);
  }, [meeting, thread.key]);
}
