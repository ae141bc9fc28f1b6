import { emptyLiveSummary, type LiveSummaryModel } from '#models/liveSummary/model.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { isRecord } from '#base/isRecord.ts';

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
  isMicrophoneOff?: boolean;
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

/** What the small copy of a checkpoint does without. */
export const emptyCheckpointContent: Pick<
  ConferenceRealtimeCheckpoint,
  'segments' | 'partialSegment' | 'liveSummary'
> = { segments: [], partialSegment: undefined, liveSummary: emptyLiveSummary };

const maximumAgeMs = 24 * 60 * 60 * 1000;
/** The clock of the device may have been set back. */
const futureToleranceMs = 10_000;

const isSequence = (text: unknown): boolean => typeof text === 'string' && /^\d+$/.test(text);

const isFilled = (text: unknown): boolean => typeof text === 'string' && text !== '';

/** A recording may have begun before its broadcast was opened, and in another hall. */
export const isSameConferenceTarget = (
  stored: ConferenceRecordingTarget,
  target: ConferenceRecordingTarget,
): boolean =>
  sameConferenceSession(stored, target) &&
  [undefined, target.broadcast_id].includes(stored.broadcast_id);

/** Judges what was read from the device, where anything may be missing. */
export function isValidConferenceCheckpoint(
  checkpoint: unknown,
  ownerId: number,
  target: ConferenceRecordingTarget,
  now: number,
): checkpoint is ConferenceRealtimeCheckpoint {
  if (!isRecord(checkpoint)) return false;
  const stored = checkpoint as Partial<ConferenceRealtimeCheckpoint>;
  const { liveSummary, updatedAt = Number.NaN } = stored;
  return (
    stored.ownerId === ownerId &&
    isRecord(stored.target) &&
    isSameConferenceTarget(stored.target, target) &&
    isFilled(stored.sessionId) &&
    isSequence(stored.responseSequence) &&
    isSequence(stored.audioSequence) &&
    isFilled(stored.identity?.idempotencyKey) &&
    Array.isArray(stored.segments) &&
    Array.isArray(liveSummary?.blocks) &&
    typeof liveSummary.markdown === 'string' &&
    updatedAt <= now + futureToleranceMs &&
    updatedAt >= now - maximumAgeMs
  );
}
