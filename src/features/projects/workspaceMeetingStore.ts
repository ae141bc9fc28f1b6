import type { ProjectReference } from './records.ts';
import { onMomentDeletion } from '#models/moments/momentChanges.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** A recording of this device as the workspace follows it. */
export interface WorkspaceRecording {
  key: string;
  /** What its moment is made with, once that is settled. */
  recordingKey?: string;
  /** Absent until the service has made the moment. */
  momentId?: number;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** In seconds. */
  elapsed: number;
  phase: 'starting' | 'live' | 'paused' | 'ended';
  segments: LiveTranscriptSegment[];
  /** The segment that is being spoken. */
  partial?: LiveTranscriptSegment;
  project?: ProjectReference;
}

/** What a thread of the assistant talks about. */
export type MeetingReference =
  | { kind: 'recording'; key: string }
  | { kind: 'moment'; id: number; title: string };

export interface PendingMeeting {
  meeting: MeetingReference;
  /** Where the thread opens that it waits for. */
  pathname: string;
}

interface WorkspaceMeetings {
  recordings: Record<string, WorkspaceRecording>;
  /** Of the recording that the recorder makes now, or made last. */
  currentKey?: string;
  /** What each thread talks about, by the key of the thread. */
  bindings: Record<string, MeetingReference>;
  pending?: PendingMeeting;
  /** Of the next recording. */
  projectIntent?: ProjectReference;
  /** The thread that the next recording belongs to. */
  bindNext?: string;
}

/** Ties recordings and moments to the threads of the assistant. */
export const useWorkspaceMeetingStore = createSessionStore(
  (): WorkspaceMeetings => ({ recordings: {}, bindings: {} }),
  (set, get) => ({
    bind: (threadKey: string, meeting: MeetingReference): void =>
      set({ bindings: { ...get().bindings, [threadKey]: meeting }, pending: undefined }),
    /**
     * Whoever has left a project, or may only read in it by now, records for it no more. `momentIds`: those recordings
     * alone were taken out of it.
     */
    leaveProject(projectId: string, momentIds?: readonly number[]): void {
      const { recordings, projectIntent } = get();
      const isLeft = (project?: ProjectReference) => project?.id === projectId;
      const isOut = ({ project, momentId }: WorkspaceRecording) =>
        isLeft(project) && (!momentIds || momentIds.includes(momentId!));
      set({
        projectIntent: isLeft(projectIntent) && !momentIds ? undefined : projectIntent,
        recordings: Object.fromEntries(
          Object.entries(recordings).map(([key, recording]) => [
            key,
            isOut(recording) ? { ...recording, project: undefined } : recording,
          ]),
        ),
      });
    },
    remove(threadKey: string): void {
      const { [threadKey]: _removed, ...bindings } = get().bindings;
      set({ bindings });
    },
    /** No thread talks about a deleted moment any more, nor sends what was heard in it. */
    forgetMoment(momentId: number): void {
      const { recordings, bindings, pending } = get();
      const isAbout = (meeting: MeetingReference) =>
        (meeting.kind === 'moment' ? meeting.id : recordings[meeting.key]?.momentId) === momentId;
      set({
        recordings: Object.fromEntries(
          Object.entries(recordings).filter(([, recording]) => recording.momentId !== momentId),
        ),
        bindings: Object.fromEntries(
          Object.entries(bindings).filter(([, meeting]) => !isAbout(meeting)),
        ),
        pending: pending && isAbout(pending.meeting) ? undefined : pending,
      });
    },
  }),
);

onMomentDeletion((momentId) => useWorkspaceMeetingStore.getState().forgetMoment(momentId));
