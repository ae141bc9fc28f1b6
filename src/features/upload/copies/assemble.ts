import type { SegmentedRecordingChunk, SegmentedRecordingPart } from './pieces.ts';
import { storedPieces } from './piecesDatabase.ts';

interface FileFacts {
  filename: string;
  mimeType: string;
  startedAt: string;
}

export const fileOf = (pieces: Blob[], { filename, mimeType, startedAt }: FileFacts): File =>
  new File(pieces, filename, { type: mimeType, lastModified: Date.parse(startedAt) });

/** Whether the parts are numbered from 1 without a gap, and each still has its original size. */
export const areWholeParts = (parts: SegmentedRecordingPart[]): boolean =>
  parts.every(
    ({ partNumber, blob, sizeBytes }, index) =>
      partNumber === index + 1 && blob !== undefined && blob.size === sizeBytes,
  );

/** Returns the parts and the chunks after them in order, or undefined if a part or chunk is missing. */
function joinPrimaryCopy(
  parts: SegmentedRecordingPart[],
  chunks: SegmentedRecordingChunk[],
): Blob[] | undefined {
  const covered = parts.at(-1)?.lastPrimarySequence;
  if (!areWholeParts(parts) || (parts.length > 0 && covered === undefined)) return undefined;
  const rest = chunks.filter(({ sequence }) => sequence > (covered ?? 0));
  const isWhole = rest.every(
    ({ sequence, blob }, index) => sequence === (covered ?? 0) + index + 1 && blob.size > 0,
  );
  return isWhole ? [...parts.map(({ blob }) => blob!), ...rest.map(({ blob }) => blob)] : undefined;
}

/**
 * Joins everything that this page has recorded into one file. Chunks that couldn't be written to the disk are taken
 * from memory.
 */
export async function assembleCapturedRecordingFile(
  localId: string,
  facts: FileFacts,
  captured: { sequence: number; unwritten: ReadonlyMap<number, SegmentedRecordingChunk> },
): Promise<File> {
  if (captured.sequence === 0) throw new Error('Continuous recording data is unavailable');
  const parts = await storedPieces.getMultipartParts(localId);
  const written = await storedPieces.getPrimaryChunks(localId);
  const chunks = new Map(written.map((chunk) => [chunk.sequence, chunk]));
  for (const [sequence, chunk] of captured.unwritten) chunks.set(sequence, chunk);
  const inOrder = [...chunks.values()].toSorted((one, other) => one.sequence - other.sequence);
  const pieces = joinPrimaryCopy(parts, inOrder);
  const last = Math.max(parts.at(-1)?.lastPrimarySequence ?? 0, inOrder.at(-1)?.sequence ?? 0);
  if (!pieces || last !== captured.sequence)
    throw new Error('Continuous recording data is incomplete');
  return fileOf(pieces, facts);
}
