import { onMomentDeletion } from '#models/moments/momentChanges.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ProjectReference } from './records.ts';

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

/** A meeting that waits until the page of its thread has opened. */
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
  meetingsByThread: Record<string, MeetingReference>;
  pending?: PendingMeeting;
  /** The project of the next recording. */
  nextProject?: ProjectReference;
  /** The key of the thread to which the next recording will belong. */
  nextThreadKey?: string;
}

/** The recordings and moments that the threads of the assistant are about. */
export const useWorkspaceMeetingStore = createSessionStore(
  (): WorkspaceMeetings => ({ recordings: {}, meetingsByThread: {} }),
  (set, get) => {
    const recordingsWithoutProject = (isRemoved: (recording: WorkspaceRecording) => boolean) =>
      Object.fromEntries(
        Object.entries(get().recordings).map(([key, recording]) => [
          key,
          isRemoved(recording) ? { ...recording, project: undefined } : recording,
        ]),
      );
    function forget(isForgotten: (meeting: MeetingReference) => boolean): void {
      const { recordings, meetingsByThread, pending } = get();
      set({
        recordings: Object.fromEntries(
          Object.entries(recordings).filter(([key]) => !isForgotten({ kind: 'recording', key })),
        ),
        meetingsByThread: Object.fromEntries(
          Object.entries(meetingsByThread).filter(([, meeting]) => !isForgotten(meeting)),
        ),
        pending: pending && isForgotten(pending.meeting) ? undefined : pending,
      });
    }

    return {
      setThreadMeeting: (threadKey: string, meeting: MeetingReference): void =>
        set({
          meetingsByThread: { ...get().meetingsByThread, [threadKey]: meeting },
          pending: undefined,
        }),
      removeThreadMeeting(threadKey: string): void {
        const { [threadKey]: _removed, ...meetingsByThread } = get().meetingsByThread;
        set({ meetingsByThread });
      },
      /** Changes some fields of a recording. If they already have these values, no subscriber is called. */
      changeRecording(key: string, change: Partial<WorkspaceRecording>): void {
        const { recordings } = get();
        const current = recordings[key];
        const names = Object.keys(change) as (keyof WorkspaceRecording)[];
        if (!current || names.every((name) => change[name] === current[name])) return;
        set({ recordings: { ...recordings, [key]: { ...current, ...change } } });
      },
      /** Removes all recordings from a project that the user has left or can only view. */
      leaveProject(projectId: string): void {
        const isLeft = (project?: ProjectReference) => project?.id === projectId;
        const { nextProject } = get();
        set({
          nextProject: isLeft(nextProject) ? undefined : nextProject,
          recordings: recordingsWithoutProject(({ project }) => isLeft(project)),
        });
      },
      removeFromProject(projectId: string, momentIds: readonly number[]): void {
        const isRemoved = ({ project, momentId }: WorkspaceRecording) =>
          project?.id === projectId && momentIds.includes(momentId!);
        set({ recordings: recordingsWithoutProject(isRemoved) });
      },
      /** Removes a deleted moment from all threads, together with its transcript. */
      forgetMoment(momentId: number): void {
        const { recordings } = get();
        forget(
          (meeting) =>
            (meeting.kind === 'moment' ? meeting.id : recordings[meeting.key]?.momentId) ===
            momentId,
        );
      },
      /** Removes a recording from all threads. */
      forgetRecording: (key: string): void =>
        forget((meeting) => meeting.kind === 'recording' && meeting.key === key),
    };
  },
);

/** Returns the running recording, or the last one. */
export const currentRecording = (
  { recordings, currentKey = '' } = useWorkspaceMeetingStore.getState(),
) => recordings[currentKey];

/** Returns the recording to which a reference leads. Undefined for a moment. */
export const recordingOf = (
  meeting?: MeetingReference,
  { recordings } = useWorkspaceMeetingStore.getState(),
) => (meeting?.kind === 'recording' ? recordings[meeting.key] : undefined);

onMomentDeletion((momentId) => useWorkspaceMeetingStore.getState().forgetMoment(momentId));
