import { isRecord } from '#base/isRecord.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '#models/liveSummary/model.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** The state of a conference recording on this device, with which a reloaded page can continue the recording. */
export interface ConferenceRealtimeCheckpoint {
  ownerId: number;
  target: ConferenceRecordingTarget;
  /** The id of the transcription session. */
  sessionId: string;
  /** This field and `recordingId` are set if the service manages the recording. */
  recordingProtocolVersion?: 1;
  recordingId?: string;
  /**
   * The number of the last message from the service that was applied. `audioSequence` is the number of the last audio
   * frame. Both are decimal texts.
   */
  responseSequence: string;
  audioSequence: string;
  traceId: string;
  momentId?: number;
  /** The run that creates the summary. Empty until it is known. */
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
  /** Whether the checkpoint is recent enough to continue in the same transcription session. */
  resumeSameSession: boolean;
}

/** The content that the copy in local storage leaves out. */
export const emptyCheckpointContent: Pick<
  ConferenceRealtimeCheckpoint,
  'segments' | 'partialSegment' | 'liveSummary'
> = { segments: [], partialSegment: undefined, liveSummary: emptyLiveSummary };

const maximumAgeMs = 24 * 60 * 60 * 1000;
/** How far in the future a checkpoint may be, because the clock of the device may have been set back. */
const futureToleranceMs = 10_000;

const isSequence = (text: unknown): boolean => typeof text === 'string' && /^\d+$/.test(text);

const isFilled = (text: unknown): boolean => typeof text === 'string' && text !== '';

/**
 * Whether both targets mean the same session. The stored recording may have begun before the broadcast was opened, or
 * in another venue.
 */
export const isSameConferenceTarget = (
  stored: ConferenceRecordingTarget,
  target: ConferenceRecordingTarget,
): boolean =>
  sameConferenceSession(stored, target) &&
  [undefined, target.broadcast_id].includes(stored.broadcast_id);

/** Checks data that was read from the device, in which any field may be missing. */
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
