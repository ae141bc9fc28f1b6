import { randomUuid } from '#base/random.ts';
import { create } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
  RecordingAudioCursorSchema,
  type RecordingAudioSegment,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';

/** Returns how much has been recorded, in milliseconds and without pauses. */
export type LiveClock = () => number;

const missingBoundary = () => new Error('Recording durable audio boundary is missing');

/** Returns how long the recording had lasted at a position of the segment, but at least `elapsedMs`. */
const elapsedAtBoundary = (
  { elapsedStartMs, mediaStartMs }: RecordingAudioSegment,
  { mediaEndMs }: RecordingAudioCursor,
  elapsedMs: number,
): number => Math.max(elapsedMs, Number(elapsedStartMs + mediaEndMs - mediaStartMs));

/**
 * Returns the position up to which the service should wait for audio: the last captured frame or the end of the stored
 * audio, whichever is later.
 */
function skipToLiveBoundary(
  snapshot: RealtimeRecordingSnapshot | undefined,
  cursor: RecordingAudioCursor,
): RecordingAudioCursor {
  const { audioSegment, watermarks } = snapshot ?? {};
  const durable = watermarks?.durableAudio;
  if (!audioSegment || durable?.segmentId !== audioSegment.segmentId) throw missingBoundary();
  const isSame = cursor.sequence === durable.sequence && cursor.mediaEndMs === durable.mediaEndMs;
  const isLater = cursor.sequence > durable.sequence && cursor.mediaEndMs > durable.mediaEndMs;
  const isValid = cursor.sequence > 0n || cursor.mediaEndMs === audioSegment.mediaStartMs;
  const follows = cursor.segmentId === audioSegment.segmentId && (isSame || isLater) && isValid;
  return create(RecordingAudioCursorSchema, follows ? cursor : durable);
}

function boundaryFor(
  { cursor, snapshot }: ManagedRecording,
  action: RecordingControlAction,
  liveMs?: number,
): RecordingAudioCursor {
  if (action === RecordingControlAction.RESUME) return cursor;
  if (action === RecordingControlAction.ROLLOVER) {
    const durable = snapshot?.watermarks?.durableAudio;
    if (!durable) throw missingBoundary();
    return durable;
  }
  const boundary = skipToLiveBoundary(snapshot, cursor);
  if (liveMs === undefined || liveMs <= Number(boundary.mediaEndMs)) return boundary;
  if (boundary.sequence === 0n) throw new Error('Live clock alignment requires a captured frame');
  return create(RecordingAudioCursorSchema, { ...boundary, mediaEndMs: BigInt(liveMs) });
}

function elapsedStart(
  { segment, elapsedMs }: ManagedRecording,
  action: RecordingControlAction,
  boundary: RecordingAudioCursor,
  liveMs?: number,
): number {
  if (action === RecordingControlAction.SKIP_TO_LIVE)
    return elapsedAtBoundary(segment, boundary, elapsedMs);
  if (action !== RecordingControlAction.RESUME || liveMs === undefined) return elapsedMs;
  const ahead = Math.max(0, liveMs - Number(boundary.mediaEndMs));
  return elapsedAtBoundary(segment, boundary, elapsedMs - ahead);
}

/** Returns the segment in which the capture continues after a control, and the end of the segment before it. */
export function nextSegment(
  managed: ManagedRecording,
  action: RecordingControlAction,
  liveClock?: LiveClock,
): { boundary?: RecordingAudioCursor; nextAudioSegment: RecordingAudioSegment } {
  const liveMs = liveClock && Math.floor(liveClock());
  const boundary = boundaryFor(managed, action, liveMs);
  const { sampleRate, channels, encoding } = managed.segment;
  const nextAudioSegment = create(RecordingAudioSegmentSchema, {
    segmentId: randomUuid(),
    mediaStartMs: boundary.mediaEndMs,
    elapsedStartMs: BigInt(elapsedStart(managed, action, boundary, liveMs)),
    sampleRate,
    channels,
    encoding,
  });
  if (action === RecordingControlAction.RESUME) return { nextAudioSegment };
  return { boundary, nextAudioSegment };
}
