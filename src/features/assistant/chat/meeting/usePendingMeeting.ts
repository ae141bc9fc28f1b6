import { useEffect } from 'react';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import type { ChatPlace } from '../place.ts';

/** Attaches the meeting that another page has chosen for this thread. */
export function usePendingMeeting({ kind, projectId }: ChatPlace, threadId: string) {
  const path = useCurrentPath();
  const thread = useActiveThread();
  const pending = useWorkspaceMeetingStore((meetings) => meetings.pending);
  const isMeant =
    kind === 'thread' &&
    pending?.pathname === path &&
    (thread.threadId ?? '') === threadId &&
    (thread.projectId ?? '') === (projectId ?? '');
  const meeting = isMeant ? pending.meeting : undefined;
  useEffect(() => {
    if (meeting) useWorkspaceMeetingStore.getState().setThreadMeeting(thread.key, meeting);
  }, [meeting, thread.key]);
}
