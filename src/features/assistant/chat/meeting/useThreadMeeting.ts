import { useMomentStore } from '#features/moments/momentStore.ts';
import {
  type MeetingReference,
  useWorkspaceMeetingStore,
} from '#features/projects/workspaceMeetingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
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
  return (
    reference && { reference, title: title!, status: phase && t(`ui2.shell.meeting.${phase}`) }
  );
}
