import type { ConferenceRecordingTarget } from '#features/recording/conference/target.ts';
import type { IsCurrent } from '#features/recording/core/current.ts';
import type { RecordingIdentity } from '#features/recording/core/identity.ts';
import type { LoadedConferenceCheckpoint } from '../checkpoints/conferenceCheckpoint.ts';

export interface RealtimeSessionPlan {
  /** What is to be transcribed. */
  stream: MediaStream;
  /** Whether the start that asks is still the one of this page. */
  isCurrent: IsCurrent;
  identity: RecordingIdentity;
  /** Absent while nobody is signed in. */
  ownerId?: number;
  conferenceTarget?: ConferenceRecordingTarget;
  /** What an earlier page has kept of the same conference recording. */
  checkpoint?: LoadedConferenceCheckpoint;
  /** Even if an earlier recording could be continued. */
  startNew?: boolean;
  onStage?: (stage: string) => void;
}

export interface OpenedRealtimeSession {
  /** An earlier recording goes on. */
  isRestored: boolean;
  /** Of the recording that goes on, else the given one. */
  identity: RecordingIdentity;
}

/** Prepares live transcription before anything is captured: which recording it is, and what it goes on from. */
export async function openRealtimeSession(
  _plan: RealtimeSessionPlan,
): Promise<OpenedRealtimeSession> {
  throw new Error('Not there yet');
}
