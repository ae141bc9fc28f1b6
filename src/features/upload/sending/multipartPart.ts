import { t } from '#i18n/texts.ts';
import { requestRecordingMultipartPartTicket } from '../service/calls.ts';
import { RecordingUploadRefusal } from '../service/retryable.ts';
import { putRecordingMultipartPart, recordingPartContentMd5 } from '../service/transfers.ts';
import { loadRecordingUploadRecoverySource } from '../record/copySource.ts';
import {
  copyIdOf,
  type SegmentedRecordingManifest,
  type SegmentedRecordingPart,
} from '../record/pieces.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';
import { noRetry } from '../record/retries.ts';
import type { RecordingWork } from './recordingWork.ts';

/** The part itself, or its piece of the copy that the recovery store keeps. */
async function readBytes(
  manifest: SegmentedRecordingManifest,
  { blob, partNumber, sizeBytes }: SegmentedRecordingPart,
): Promise<Blob | undefined> {
  const { localId, multipartSizeBytes, ownerId, mimeType } = manifest;
  const copy = copyIdOf(manifest);
  if (blob || !copy) return blob;
  const source = await loadRecordingUploadRecoverySource(copy);
  if (source?.ownerId !== ownerId || source.file.size !== multipartSizeBytes)
    throw new RecordingUploadRefusal(t('errors.recordingRecoveryUnavailable'));
  const before = (await segmentedRecordings.getMultipartParts(localId)).slice(0, partNumber - 1);
  const start = before.reduce((sum, part) => sum + part.sizeBytes, 0);
  return source.file.slice(start, start + sizeBytes, mimeType);
}

/** Sends one part, and gives it as it is then. */
export async function uploadRecordingMultipartPart(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
  part: SegmentedRecordingPart,
  largestPart: number,
): Promise<SegmentedRecordingPart> {
  const { partNumber, sizeBytes } = part;
  const uploadId = manifest.recordingUploadId!;
  const { signal } = work;
  const update = async (changes: Partial<SegmentedRecordingPart>) => {
    await work.after(
      segmentedRecordings.updateMultipartParts(work.localId, (stored) =>
        stored.partNumber === partNumber ? changes : undefined,
      ),
    );
  };

  const bytes = await work.after(readBytes(manifest, part));
  if (!bytes || bytes.size !== sizeBytes || sizeBytes === 0)
    throw new RecordingUploadRefusal('Recording multipart part data is unavailable');
  if (sizeBytes > largestPart)
    throw new RecordingUploadRefusal('Recording multipart part exceeds server limit');
  const contentMd5 = part.contentMD5 ?? (await work.after(recordingPartContentMd5(bytes, signal)));

  const ticket = await work.after(
    requestRecordingMultipartPartTicket(uploadId, { partNumber, sizeBytes, contentMd5 }, signal),
  );
  if (!ticket) throw new RecordingUploadRefusal('Recording multipart part ticket is missing');
  await update({ phase: 'PUT_IN_FLIGHT', contentMD5: contentMd5 });
  await work.after(putRecordingMultipartPart(ticket, bytes, signal));
  const sent = { phase: 'UPLOADED', ...noRetry } as const;
  await update(manifest.localBackupDurable ? { ...sent, blob: undefined } : sent);
  return { ...part, ...sent };
}
