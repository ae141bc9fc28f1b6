import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasOtherMembers } from '#features/projects/hasOtherMembers.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import {
  type MeetingReference,
  recordingOf,
  useWorkspaceMeetingStore,
} from '#features/projects/workspaceMeetingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ChatPlace } from '../place.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { meetingTitle } from './meetingTitle.ts';

/** The meeting that is attached to a thread. */
export interface ThreadMeeting {
  reference: MeetingReference;
  title: string;
  /** The state of a recording as a text, such as "Paused". Undefined for a moment. */
  status?: string;
  /** The id of the project in which other members can read the running recording. */
  readIn?: string;
}

/** Returns the meeting of the thread that is shown. Only workspace threads have one. */
export function useThreadMeeting({ kind }: ChatPlace): ThreadMeeting | undefined {
  const { t } = useTranslation();
  const { key } = useActiveThread();
  const reference = useWorkspaceMeetingStore(({ meetingsByThread }) =>
    kind === 'thread' ? meetingsByThread[key] : undefined,
  );
  const phase = useWorkspaceMeetingStore((meetings) => recordingOf(reference, meetings)?.phase);
  const runningProjectId = useWorkspaceMeetingStore((meetings) => {
    const recording = recordingOf(reference, meetings);
    return recording?.phase === 'ended' ? undefined : recording?.project?.id;
  });
  const hasReaders = useProjectStore(({ projects }) =>
    hasOtherMembers(projects[runningProjectId ?? '']),
  );
  const readIn = hasReaders ? runningProjectId : undefined;
  // `meetingTitle` reads the moment store, so compute the title again when the store changes.
  const title = useMomentStore(() => reference && meetingTitle(reference));
  const status = phase && t(`ui2.shell.meeting.${phase}`);
  return reference && { reference, title: title!, status, readIn };
}
