import type { LiveSummaryModel } from '#features/live/summary/model.ts';
import type { ConferenceRecordingTarget } from '#features/recording/conference/target.ts';
import type { RecordingIdentity } from '#features/recording/core/identity.ts';
import type { LiveTranscriptSegment } from '../events/liveTranscriptSegment.ts';

/** What this device keeps of a running conference recording, so that a reloaded page goes on where the audience is. */
export interface ConferenceRealtimeCheckpoint {
  ownerId: number;
  target: ConferenceRecordingTarget;
  /** Of the transcription. */
  sessionId: string;
  /** Both present for a recording that the service manages. */
  recordingProtocolVersion?: 1;
  recordingId?: string;
  /** The last message of the service that was applied, and the last audio frame: decimal texts. */
  responseSequence: string;
  audioSequence: string;
  traceId: string;
  momentId?: number;
  /** Of the summary; empty until it is known. */
  runId: string;
  identity: RecordingIdentity;
  segments: LiveTranscriptSegment[];
  partialSegment?: LiveTranscriptSegment;
  liveSummary: LiveSummaryModel;
  /** In milliseconds since the epoch. */
  updatedAt: number;
}

export interface LoadedConferenceCheckpoint extends ConferenceRealtimeCheckpoint {
  /** Recent enough to go on in the same transcription session. */
  resumeSameSession: boolean;
}
