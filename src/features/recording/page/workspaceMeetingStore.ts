import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** A recording of this device as the workspace follows it. */
export interface WorkspaceRecording {
  key: string;
  /** Absent until the service has made the moment. */
  momentId?: number;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** In seconds. */
  elapsed: number;
  phase: 'starting' | 'live' | 'paused' | 'ended';
  segments: WorkspaceSegment[];
  /** The segment that is being spoken. */
  partial?: WorkspaceSegment;
  project?: { id: string; name: string };
}

export interface WorkspaceSegment {
  id: string;
  start_ms?: number;
  speaker?: string;
  text: string;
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
  pending?: PendingMeeting;
}

/** Ties recordings and moments to the threads of the assistant. */
export const useWorkspaceMeetingStore = createSessionStore(
  (): WorkspaceMeetings => ({ recordings: {} }),
  () => ({}),
);
