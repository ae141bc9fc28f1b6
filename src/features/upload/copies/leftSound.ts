import type { Copy } from './copy.ts';
import type {
  SegmentedRecordingChunk,
  SegmentedRecordingPart,
  SegmentedRecordingSegment,
} from './pieces.ts';
import { storedPieces } from './piecesDatabase.ts';

/** Returns the chunks that follow a chunk, up to the first missing one. */
export function chunksAfter(
  lastSequence: number,
  chunks: SegmentedRecordingChunk[],
): SegmentedRecordingChunk[] {
  const later = chunks.filter(({ sequence }) => sequence > lastSequence);
  const gap = later.findIndex(({ sequence }, index) => sequence !== lastSequence + index + 1);
  return gap < 0 ? later : later.slice(0, gap);
}

/** Sound that a closed page has left of a recording. */
type LeftSound =
  | { kind: 'nothing' }
  /** The parts, and then the chunks, are the file of the encoder. */
  | {
      kind: 'encoderFile';
      parts: SegmentedRecordingPart[];
      chunks: SegmentedRecordingChunk[];
      durationMs: number;
    }
  | { kind: 'segments'; segments: SegmentedRecordingSegment[]; durationMs: number };

/** The segments replace the encoder's file only if they are at least this much longer. */
const worthMs = 2000;

/**
 * Reads what a closed page has left of a recording. If the disk was full, the encoder's file may end early. The
 * segments are returned if they are longer.
 */
export async function readLeftSound({ localId, startedAt }: Copy): Promise<LeftSound> {
  const parts = await storedPieces.getMultipartParts(localId);
  const lastPart = parts.at(-1);
  const stored = await storedPieces.getPrimaryChunks(localId);
  const chunks = chunksAfter(lastPart?.lastPrimarySequence ?? 0, stored);
  const lastCapturedAt = chunks.at(-1)?.capturedAt ?? lastPart?.lastPrimaryCapturedAt ?? 0;
  const durationMs = Math.max(1, lastCapturedAt - Date.parse(startedAt));

  const segments = await storedPieces.getSegments(localId);
  const ends = segments.map((each) => each.startOffsetMs + each.candidateDurationMs);
  const segmentsEndMs = Math.max(0, ...ends);

  if (parts.length + chunks.length > 0 && segmentsEndMs <= durationMs + worthMs)
    return { kind: 'encoderFile', parts, chunks, durationMs };
  if (segments.length > 0) return { kind: 'segments', segments, durationMs: segmentsEndMs };
  return { kind: 'nothing' };
}
