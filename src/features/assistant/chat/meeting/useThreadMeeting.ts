import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { requestWorkspaceDrafts } from '#features/moments/workspaceDrafts.ts';
import { canEditProject } from '#features/projects/canEditProject.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { startWorkspaceRecording } from '#features/projects/startWorkspaceRecording.ts';
import {
  type MeetingReference,
  useWorkspaceMeetingStore,
} from '#features/projects/workspaceMeetingStore.ts';
import { recordingHostKind } from '#features/recorder/microphone/recordingHost.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { isRecordingGuideSeen } from '#features/recording/guide/guideSeen.ts';
import { shellStartRecording } from '#routing/intents.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { ChatSessionState } from '../sessionState.ts';
import { openBesidePage } from '../../reviewPane.ts';
import { momentIdOf } from './meetingReference.ts';

/** The meeting that a thread is about, as the thread shows it. */
export interface ThreadMeeting {
  meeting: MeetingReference;
  title: string;
  /** Of a recording. */
  status?: string;
}

/** What a thread is called to talk about, if anything. */
export function useThreadMeeting(threadKey: string): ThreadMeeting | undefined {
  const { t } = useTranslation();
  const meeting = useWorkspaceMeetingStore(({ bindings }) => bindings[threadKey]);
  const recording = useWorkspaceMeetingStore(
    useShallow(({ recordings }) => {
      const bound = meeting?.kind === 'recording' ? recordings[meeting.key] : undefined;
      return { momentId: bound?.momentId, phase: bound?.phase };
    }),
  );
  const id = meeting?.kind === 'moment' ? meeting.id : recording.momentId;
  const known = useMomentStore(({ moments }) => moments.find((moment) => moment.id === id)?.title);
  if (!meeting) return undefined;
  const ownTitle = meeting.kind === 'moment' ? meeting.title : '';
  return {
    meeting,
    title: known || ownTitle || t('ui2.shell.meeting.current'),
    status: recording.phase && t(`ui2.shell.meeting.${recording.phase}`),
  };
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

export function showMeeting({ meeting, title }: ThreadMeeting): void {
  if (meeting.kind === 'recording')
    openBesidePage({ kind: 'liveRecording', recordingKey: meeting.key, title });
  else openBesidePage({ kind: 'moment', momentId: momentIdOf(meeting)!, title });
}

/** The project that the thread belongs to, if the user may record in it. */
function projectToRecordIn(projectId?: string): ProjectReference | undefined {
  const { items = [] } = useProjectStore.getState().scopes.all;
  const project = items.find(({ project_id }) => project_id === projectId);
  return project && canEditProject(project.role)
    ? { id: project.project_id, name: project.name }
    : undefined;
}

/** Starts a recording that the thread is about. */
export function useRecordInThread(threadKey: string, projectId?: string) {
  const navigate = useNavigate();
  const report = useErrorToast();
  const userId = useAuthStore(({ user }) => user?.id);
  const capturing = useRecorderStore(isRecordingUnderWay);

  async function record(): Promise<void> {
    if (capturing) return;
    const project = projectToRecordIn(projectId);
    const needsPage =
      userId === undefined || recordingHostKind() === 'android' || !isRecordingGuideSeen(userId);
    if (needsPage) {
      requestWorkspaceDrafts();
      const query = project ? `?project=${encodeURIComponent(project.id)}` : '';
      await navigate(appRoutes.record + query, { state: { [shellStartRecording]: true } });
      return;
    }
    useRecorderStore.getState().clearError();
    await startWorkspaceRecording(project, threadKey);
    const recorder = useRecorderStore.getState();
    if (!isRecordingUnderWay(recorder) && recorder.error) report(undefined, recorder.error);
  }
  return { capturing, record };
}
