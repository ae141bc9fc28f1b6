/*
 * Turns the sound that a closed page has left behind into a recording whose pieces are ready for
 * upload. What `readLeftSound` reports decides the path: with nothing found the recording is
 * deleted, segments need only a change of the record, and loose chunks are first joined into
 * further parts behind those already there. Where parts are added, the record changes last, so
 * that its totals cover pieces that are stored.
 */
import type { Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { readLeftSound } from '../copies/leftSound.ts';
import { partSizeBytes } from '../copies/limits.ts';
import type { SegmentedRecordingChunk, SegmentedRecordingPart } from '../copies/pieces.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { inParts, inSegments, piecesReady } from '../copies/uploadStrategy.ts';
import { deleteLocalRecording } from '../sending/discard.ts';

/**
 * Joins chunks into parts. Object stores refuse small parts, so only the last one may be smaller than `partSizeBytes`.
 */
function partsOf(
  chunks: SegmentedRecordingChunk[],
  { localId, mimeType }: Copy,
  partsBefore: number,
): SegmentedRecordingPart[] {
  const parts: SegmentedRecordingPart[] = [];
  let blobs: Blob[] = [];
  let size = 0;
  for (const { blob, sequence, capturedAt } of chunks) {
    blobs.push(blob);
    size += blob.size;
    // Chunks are not split, so a part may exceed the limit. With a limit of 5, chunks of 3, 3 and
    // 2 give parts of 6 and 2: the last chunk closes its part at whatever size.
    if (size < partSizeBytes && sequence !== chunks.at(-1)!.sequence) continue;
    // Counts on from the earlier parts: after two of them, the first new one is number 3.
    const partNumber = partsBefore + parts.length + 1;
    parts.push({
      id: `${localId}:part:${partNumber}`,
      localId,
      partNumber,
      blob: new Blob(blobs, { type: mimeType }),
      sizeBytes: size,
      phase: 'LOCAL_ONLY',
      lastPrimarySequence: sequence,
      lastPrimaryCapturedAt: capturedAt,
      updatedAt: Date.now(),
    });
    blobs = [];
    size = 0;
  }
  return parts;
}

const sealed = {
  ...piecesReady,
  localBackupRecoveryId: undefined,
  localBackupDurable: false,
} as const;

/**
 * Completes the recording of a closed page, so that it can be uploaded in pieces. If there is no sound, deletes the
 * recording and returns undefined.
 */
export async function sealLeftRecording(copy: Copy): Promise<Copy | undefined> {
  const { localId } = copy;
  const sound = await readLeftSound(copy);
  if (sound.kind === 'nothing') {
    await deleteLocalRecording(localId);
    return undefined;
  }
  const { durationMs } = sound;
  if (sound.kind === 'segments')
    return recordings.change(localId, () => ({
      ...sealed,
      ...inSegments,
      expectedSegmentCount: sound.segments.at(-1)!.sequence,
      durationMs,
    }));

  const added = partsOf(sound.chunks, copy, sound.parts.length);
  // Awaited before the record changes: if a write fails, the record does not count parts that are
  // not stored.
  for (const part of added) await storedPieces.putMultipartPart(part);
  const parts = [...sound.parts, ...added];
  const sizeBytes = parts.reduce((sum, part) => sum + part.sizeBytes, 0);
  return recordings.change(localId, () => ({
    ...sealed,
    ...inParts(parts.length, sizeBytes),
    capturedSizeBytes: sizeBytes,
    durationMs,
  }));
}
