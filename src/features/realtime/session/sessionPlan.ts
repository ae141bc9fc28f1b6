import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import type { IsCurrent } from '#features/recorder/current.ts';
import type { RecordingIdentity } from '#features/recorder/identity.ts';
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
  /** Whether this device still holds sound of an earlier recording that was not uploaded. */
  hasLocalMedia(ownerId: number, recordingId: string): Promise<boolean>;
  onStage?: (stage: string) => void;
}
