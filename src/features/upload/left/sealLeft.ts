import { deleteLocalRecording } from '../sending/discard.ts';
import { partSizeBytes } from '../record/limits.ts';
import type {
  SegmentedRecordingChunk,
  SegmentedRecordingManifest,
  SegmentedRecordingPart,
  SegmentedRecordingSegment,
} from '../record/pieces.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';

/** The seconds that follow those in the parts, up to the first that is missing. */
function secondsAfter(
  covered: number,
  chunks: SegmentedRecordingChunk[],
): SegmentedRecordingChunk[] {
  const later = chunks.filter(({ sequence }) => sequence > covered);
  const gap = later.findIndex(({ sequence }, index) => sequence !== covered + index + 1);
  return gap < 0 ? later : later.slice(0, gap);
}

/** Makes parts of them, none but the last smaller than object stores take. */
function partsOf(
  chunks: SegmentedRecordingChunk[],
  { localId, mimeType }: SegmentedRecordingManifest,
  partsBefore: number,
): SegmentedRecordingPart[] {
  const parts: SegmentedRecordingPart[] = [];
  let blobs: Blob[] = [];
  let size = 0;
  for (const { blob, sequence, capturedAt } of chunks) {
    blobs.push(blob);
    size += blob.size;
    if (size < partSizeBytes && sequence !== chunks.at(-1)!.sequence) continue;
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
      retryRound: 0,
      updatedAt: Date.now(),
    });
    blobs = [];
    size = 0;
  }
  return parts;
}

const endOf = (segments: SegmentedRecordingSegment[]): number =>
  Math.max(0, ...segments.map((each) => each.startOffsetMs + each.candidateDurationMs));

const sealed = {
  phase: 'SEALED',
  directFallbackPending: false,
  localBackupRecoveryId: undefined,
  localBackupDurable: false,
} as const;

/** So much more must the segments hold to be taken in place of the recorder's own file. */
const worthMs = 2000;

/** What a lost page has left of the recorder's own file, and of the segments beside it. */
export async function readLeftSound({ localId, startedAt }: SegmentedRecordingManifest) {
  const written = await segmentedRecordings.getMultipartParts(localId);
  const last = written.at(-1);
  const chunks = await segmentedRecordings.getPrimaryChunks(localId);
  const rest = secondsAfter(last?.lastPrimarySequence ?? 0, chunks);
  const segments = await segmentedRecordings.getSegments(localId);
  const lastCapturedAt = rest.at(-1)?.capturedAt ?? last?.lastPrimaryCapturedAt ?? 0;
  const durationMs = Math.max(1, lastCapturedAt - Date.parse(startedAt));
  const hasFile = written.length + rest.length > 0;
  // Where a full disk has left a gap, the segments may go on after it.
  const isFileWhole = hasFile && endOf(segments) <= durationMs + worthMs;
  return { written, rest, segments, durationMs, isFileWhole };
}

/**
 * Puts what a lost page has recorded into pieces that can be sent, as that page would have done at its end. Returns the
 * recording as it is then, or nothing where there is no sound at all.
 */
export async function sealLeftRecording(
  manifest: SegmentedRecordingManifest,
): Promise<SegmentedRecordingManifest | undefined> {
  const { localId } = manifest;
  const { written, rest, segments, durationMs, isFileWhole } = await readLeftSound(manifest);
  if (!isFileWhole && segments.length === 0) {
    await deleteLocalRecording(localId);
    return undefined;
  }
  if (!isFileWhole)
    return segmentedRecordings.updateManifest(localId, () => ({
      ...sealed,
      uploadMode: 'SEGMENTS',
      multipartSealed: false,
      expectedSegmentCount: segments.at(-1)!.sequence,
      durationMs: endOf(segments),
    }));

  const added = partsOf(rest, manifest, written.length);
  for (const part of added) await segmentedRecordings.putMultipartPart(part);
  const parts = [...written, ...added];
  const sizeBytes = parts.reduce((sum, part) => sum + part.sizeBytes, 0);
  return segmentedRecordings.updateManifest(localId, () => ({
    ...sealed,
    uploadMode: 'MULTIPART',
    multipartSealed: true,
    multipartPartCount: parts.length,
    multipartSizeBytes: sizeBytes,
    capturedSizeBytes: sizeBytes,
    durationMs,
  }));
}
