import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import {
  type MeetingReference,
  useWorkspaceMeetingStore,
} from '#features/projects/workspaceMeetingStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { useTranslation } from '#texts/texts.ts';
import type { ChatSessionState } from '../sessionState.ts';
import { meetingTitle } from './meetingTitle.ts';

/** The meeting that a thread is about, as the thread shows it. */
export interface ThreadMeeting {
  reference: MeetingReference;
  title: string;
  /** Of a recording. */
  status?: string;
}

export function useThreadMeeting(threadKey: string): ThreadMeeting | undefined {
  const { t } = useTranslation();
  const reference = useWorkspaceMeetingStore(({ bindings }) => bindings[threadKey]);
  const phase = useWorkspaceMeetingStore(({ recordings }) =>
    reference?.kind === 'recording' ? recordings[reference.key]?.phase : undefined,
  );
  const title = useMomentStore(() => reference && meetingTitle(reference));
  return reference && { reference, title: title!, status: phase && t(`ui2.shell.meeting.${phase}`) };
}

/** Takes up the meeting that another page has left for this thread. */
export function usePendingMeeting(session: ChatSessionState, targetId: string): void {
  const path = useCurrentPath();
  const pending = useWorkspaceMeetingStore((meetings) => meetings.pending);
  const isMeant = targetId ? session.remoteSessionId === targetId : !session.remoteSessionId;
  const meeting = isMeant && pending?.pathname === path ? pending.meeting : undefined;
  useEffect(() => {
    if (meeting) useWorkspaceMeetingStore.getState().bind(session.key, meeting);
  }, [meeting, session.key]);
}
