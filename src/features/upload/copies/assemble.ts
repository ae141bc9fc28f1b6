import { chunksAfter } from './leftSound.ts';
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
  const covered = parts.length > 0 ? parts.at(-1)!.lastPrimarySequence : 0;
  const rest = chunksAfter(covered ?? 0, inOrder);
  const isWhole =
    areWholeParts(parts) &&
    covered !== undefined &&
    covered + rest.length === captured.sequence &&
    rest.every(({ blob }) => blob.size > 0);
  if (!isWhole) throw new Error('Continuous recording data is incomplete');
  const pieces = [...parts, ...rest].map(({ blob }) => blob!);
  return fileOf(pieces, facts);
}
