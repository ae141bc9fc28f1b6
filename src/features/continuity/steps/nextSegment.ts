import { randomUuid } from '#base/random.ts';
import { create } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
  RecordingAudioCursorSchema,
  type RecordingAudioSegment,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { RecordingControlAction as Action } from '#schema/vorlane/recording/v1/control_pb.ts';
import { capturedUntilMs } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';

/*
 * Each segment of a recording has its place in two times, both in milliseconds. Media time counts only sound, and stands
 * still during pauses. Elapsed time also counts pauses.
 */

/**
 * Returns the media time of the recorder. It may be later than the end of the live audio, because the recorder also
 * counts sound that is only in the file.
 */
export type LiveClock = () => number;

interface SegmentStart {
  /** Where the segment before it ends. */
  boundary: RecordingAudioCursor;
  elapsedMs: number;
}

const missingBoundary = () => new Error('Recording durable audio boundary is missing');

/**
 * Returns when the next segment begins. Sound after the boundary may be only in the file, for example if a phone has
 * recorded on without its page. That sound belongs to the next segment, so the segment begins before it.
 */
function elapsedStart(
  { segment, elapsedMs }: ManagedRecording,
  boundary: RecordingAudioCursor,
  recordedMs = 0,
): number {
  const onlyInFileMs = Math.max(0, recordedMs - Number(boundary.mediaEndMs));
  return Math.max(elapsedMs - onlyInFileMs, capturedUntilMs({ segment, cursor: boundary }));
}

/** After a pause, the recording continues behind its last captured frame. */
function startAfterPause(managed: ManagedRecording, liveMs?: number): SegmentStart {
  const { cursor: boundary, kept } = managed;
  return { boundary, elapsedMs: elapsedStart(managed, boundary, liveMs ?? kept.recordedMs) };
}

/** After a restart of the capture, the recording continues behind the audio that the service has stored. */
function startAfterRollover({ snapshot, elapsedMs }: ManagedRecording): SegmentStart {
  const boundary = snapshot?.watermarks?.durableAudio;
  if (!boundary) throw missingBoundary();
  return { boundary, elapsedMs };
}

/** A live-only recording that skips unsent audio continues with the current sound. */
function startAtLiveEdge(managed: ManagedRecording, liveMs = 0): SegmentStart {
  const common = lastCommonPosition(managed);
  const isBehind = liveMs > Number(common.mediaEndMs);
  if (isBehind && common.sequence === 0n)
    throw new Error('Live clock alignment requires a captured frame');
  const mediaEndMs = isBehind ? BigInt(liveMs) : common.mediaEndMs;
  const boundary = create(RecordingAudioCursorSchema, { ...common, mediaEndMs });
  return { boundary, elapsedMs: elapsedStart(managed, boundary, managed.kept.recordedMs) };
}

/**
 * Returns the position of the last captured frame, if it follows the audio that the service has stored. Otherwise
 * returns the end of the stored audio.
 */
function lastCommonPosition({ snapshot, cursor }: ManagedRecording): RecordingAudioCursor {
  const { audioSegment, watermarks } = snapshot ?? {};
  const durable = watermarks?.durableAudio;
  if (!audioSegment || durable?.segmentId !== audioSegment.segmentId) throw missingBoundary();
  const isSame = cursor.sequence === durable.sequence && cursor.mediaEndMs === durable.mediaEndMs;
  const isLater = cursor.sequence > durable.sequence && cursor.mediaEndMs > durable.mediaEndMs;
  const isValid = cursor.sequence > 0n || cursor.mediaEndMs === audioSegment.mediaStartMs;
  const follows = cursor.segmentId === audioSegment.segmentId && (isSame || isLater) && isValid;
  return follows ? cursor : durable;
}

/** The actions after which the capture continues in a new segment. */
const starts: Partial<Record<Action, typeof startAfterPause>> = {
  [Action.RESUME]: startAfterPause,
  [Action.ROLLOVER]: startAfterRollover,
  [Action.SKIP_TO_LIVE]: startAtLiveEdge,
};

/**
 * Returns the segment in which the capture continues after a control, and the end of the segment before it. Undefined if
 * the action opens no segment.
 */
export function nextSegment(
  managed: ManagedRecording,
  action: Action,
  liveClock?: LiveClock,
): { boundary?: RecordingAudioCursor; nextAudioSegment: RecordingAudioSegment } | undefined {
  const start = starts[action]?.(managed, liveClock && Math.floor(liveClock()));
  if (!start) return undefined;
  const { boundary, elapsedMs } = start;
  const { sampleRate, channels, encoding } = managed.segment;
  const nextAudioSegment = create(RecordingAudioSegmentSchema, {
    segmentId: randomUuid(),
    mediaStartMs: boundary.mediaEndMs,
    elapsedStartMs: BigInt(Math.floor(elapsedMs)),
    sampleRate,
    channels,
    encoding,
  });
  // The service has known the boundary of a pause since its seal.
  return action === Action.RESUME ? { nextAudioSegment } : { boundary, nextAudioSegment };
}
