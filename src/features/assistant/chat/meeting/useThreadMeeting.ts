import { useMomentStore } from '#features/moments/momentStore.ts';
import {
  type MeetingReference,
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
  /** The id of the project whose members can read the running recording. */
  readIn?: string;
}

/** Returns the meeting of the thread that is shown. Only workspace threads have one. */
export function useThreadMeeting({ kind }: ChatPlace): ThreadMeeting | undefined {
  const { t } = useTranslation();
  const { key } = useActiveThread();
  const reference = useWorkspaceMeetingStore(({ bindings }) =>
    kind === 'thread' ? bindings[key] : undefined,
  );
  const phase = useWorkspaceMeetingStore(({ recordings }) =>
    reference?.kind === 'recording' ? recordings[reference.key]?.phase : undefined,
  );
  const readIn = useWorkspaceMeetingStore(({ recordings }) => {
    const recording = reference?.kind === 'recording' ? recordings[reference.key] : undefined;
    return recording?.phase === 'ended' ? undefined : recording?.project?.id;
  });
  const title = useMomentStore(() => reference && meetingTitle(reference));
  const status = phase && t(`ui2.shell.meeting.${phase}`);
  return reference && { reference, title: title!, status, readIn };
}
