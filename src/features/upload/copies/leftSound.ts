import type { SegmentedRecordingChunk, SegmentedRecordingSegment } from './pieces.ts';
import { storedPieces } from './piecesDatabase.ts';
import type { Copy } from './copy.ts';

/** Returns the chunks that were recorded after the last part, up to the first missing chunk. */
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

/** The segments replace the encoder's file only if they are at least this much longer. */
const worthMs = 2000;

/** Reads what a closed page has left of a recording: the encoder's file in parts and chunks, and the segments. */
export async function readLeftSound({ localId, startedAt }: Copy) {
  const written = await storedPieces.getMultipartParts(localId);
  const last = written.at(-1);
  const chunks = await storedPieces.getPrimaryChunks(localId);
  const rest = secondsAfter(last?.lastPrimarySequence ?? 0, chunks);
  const segments = await storedPieces.getSegments(localId);
  const lastCapturedAt = rest.at(-1)?.capturedAt ?? last?.lastPrimaryCapturedAt ?? 0;
  const durationMs = Math.max(1, lastCapturedAt - Date.parse(startedAt));
  const hasFile = written.length + rest.length > 0;
  // If the disk was full, the encoder's file may end early. The segments are used if they are longer.
  const isFileWhole = hasFile && endOfSegments(segments) <= durationMs + worthMs;
  return { written, rest, segments, durationMs, isFileWhole };
}
