import type { ProjectReference } from './records.ts';
import { onMomentDeletion } from '#models/moments/momentChanges.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** A recording of this device, as the workspace shows it. */
export interface WorkspaceRecording {
  key: string;
  /** The idempotency key with which the moment is created. Undefined until the recorder has chosen the key. */
  recordingKey?: string;
  /** Undefined until the service has created the moment. */
  momentId?: number;
  /** Time in milliseconds since the epoch. */
  startedAt: number;
  /** The duration in seconds. */
  elapsed: number;
  phase: 'starting' | 'live' | 'paused' | 'ended';
  segments: LiveTranscriptSegment[];
  /** The segment that is still being spoken. */
  partial?: LiveTranscriptSegment;
  project?: ProjectReference;
}

/** The recording or moment that a thread of the assistant is about. */
export type MeetingReference =
  | { kind: 'recording'; key: string }
  | { kind: 'moment'; id: number; title: string };

export interface PendingMeeting {
  meeting: MeetingReference;
  /** The path of the page on which the thread for this meeting will open. */
  pathname: string;
}

interface WorkspaceMeetings {
  recordings: Record<string, WorkspaceRecording>;
  /** The key of the running recording, or of the last one. */
  currentKey?: string;
  /** The meeting that each thread is about, by the key of the thread. */
  bindings: Record<string, MeetingReference>;
  pending?: PendingMeeting;
  /** The project of the next recording. */
  projectIntent?: ProjectReference;
  /** The key of the thread to which the next recording will belong. */
  bindNext?: string;
}

/** The recordings and moments that the threads of the assistant are about. */
export const useWorkspaceMeetingStore = createSessionStore(
  (): WorkspaceMeetings => ({ recordings: {}, bindings: {} }),
  (set, get) => ({
    bind: (threadKey: string, meeting: MeetingReference): void =>
      set({ bindings: { ...get().bindings, [threadKey]: meeting }, pending: undefined }),
    /**
     * Removes recordings from a project that the user has left or can only view. With `momentIds`, removes only these
     * recordings.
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
    /** Removes a deleted moment from all threads, together with its transcript. */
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
