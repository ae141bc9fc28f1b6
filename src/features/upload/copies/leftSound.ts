import type { SegmentedRecordingChunk, SegmentedRecordingSegment } from './pieces.ts';
import { storedPieces } from './piecesDatabase.ts';
import type { Copy } from './copy.ts';

/** The seconds that follow those in the parts, up to the first that is missing. */
function secondsAfter(
  covered: number,
  chunks: SegmentedRecordingChunk[],
): SegmentedRecordingChunk[] {
  const later = chunks.filter(({ sequence }) => sequence > covered);
  const gap = later.findIndex(({ sequence }, index) => sequence !== covered + index + 1);
  return gap < 0 ? later : later.slice(0, gap);
}

export const endOfSegments = (segments: SegmentedRecordingSegment[]): number =>
  Math.max(0, ...segments.map((each) => each.startOffsetMs + each.candidateDurationMs));

/** So much more must the segments hold to be taken in place of the recorder's own file. */
const worthMs = 2000;

/** What a lost page has left of the recorder's own file, and of the segments beside it. */
export async function readLeftSound({ localId, startedAt }: Copy) {
  const written = await storedPieces.getMultipartParts(localId);
  const last = written.at(-1);
  const chunks = await storedPieces.getPrimaryChunks(localId);
  const rest = secondsAfter(last?.lastPrimarySequence ?? 0, chunks);
  const segments = await storedPieces.getSegments(localId);
  const lastCapturedAt = rest.at(-1)?.capturedAt ?? last?.lastPrimaryCapturedAt ?? 0;
  const durationMs = Math.max(1, lastCapturedAt - Date.parse(startedAt));
  const hasFile = written.length + rest.length > 0;
  // Where a full disk has left a gap, the segments may go on after it.
  const isFileWhole = hasFile && endOfSegments(segments) <= durationMs + worthMs;
  return { written, rest, segments, durationMs, isFileWhole };
}
