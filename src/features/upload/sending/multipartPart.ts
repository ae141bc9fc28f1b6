/*
 * Uploads a single part: finds its bytes, checks them, gets a ticket for their size and MD5, and
 * puts them into the object store. The phase is stored before and after the transfer, so that an
 * interrupted one can be recognized later.
 */
import { hasWholeFile, type Copy } from '../copies/copy.ts';
import { readFile } from '../copies/keepFile.ts';
import type { SegmentedRecordingPart } from '../copies/pieces.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { requestRecordingMultipartPartTicket } from '../service/calls.ts';
import { RecordingUploadRefusal } from '../service/retryable.ts';
import { putRecordingMultipartPart, recordingPartContentMd5 } from '../service/transfers.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Returns the stored blob of the part, or else cuts the part from the whole file. */
async function readBytes(
  copy: Copy,
  { blob, partNumber, sizeBytes }: SegmentedRecordingPart,
): Promise<Blob | undefined> {
  const { localId, multipartSizeBytes, mimeType } = copy;
  if (blob || !hasWholeFile(copy)) return blob;
  const file = await readFile(copy);
  // Offsets are valid only in a file of exactly the planned size. Undefined makes the caller
  // refuse the part.
  if (file?.size !== multipartSizeBytes) return undefined;
  // Relies on parts sorted by number from 1 without gaps. With sizes of 8, 8 and 4 MiB, part 3
  // starts at 16 MiB.
  const before = (await storedPieces.getMultipartParts(localId)).slice(0, partNumber - 1);
  const start = before.reduce((sum, part) => sum + part.sizeBytes, 0);
  return file.slice(start, start + sizeBytes, mimeType);
}

/** Uploads one part, and returns its new state. */
export async function uploadRecordingMultipartPart(
  work: RecordingWork,
  copy: Copy,
  part: SegmentedRecordingPart,
  largestPart: number,
): Promise<SegmentedRecordingPart> {
  const { partNumber, sizeBytes } = part;
  const uploadId = copy.recordingUploadId!;
  const { signal } = work;
  const update = async (changes: Partial<SegmentedRecordingPart>) => {
    await work.after(
      storedPieces.updateMultipartParts(work.localId, (stored) =>
        stored.partNumber === partNumber ? changes : undefined,
      ),
    );
  };

  const bytes = await work.after(readBytes(copy, part));
  if (!bytes || bytes.size !== sizeBytes || sizeBytes === 0)
    throw new RecordingUploadRefusal('Recording multipart part data is unavailable');
  if (sizeBytes > largestPart)
    throw new RecordingUploadRefusal('Recording multipart part exceeds server limit');
  // A hash stored by an earlier attempt is used again.
  const contentMd5 = part.contentMD5 ?? (await work.after(recordingPartContentMd5(bytes, signal)));

  const ticket = await work.after(
    requestRecordingMultipartPartTicket(uploadId, { partNumber, sizeBytes, contentMd5 }, signal),
  );
  if (!ticket) throw new RecordingUploadRefusal('Recording multipart part ticket is missing');
  // Must be stored before the transfer begins. Otherwise, a part that arrived just before an
  // interruption would still look unsent.
  await update({ phase: 'PUT_IN_FLIGHT', contentMD5: contentMd5 });
  await work.after(putRecordingMultipartPart(ticket, bytes, signal));
  const sent = { phase: 'UPLOADED' } as const;
  // With a durable copy, `readBytes` can cut the part from the whole file, so the blob needn't
  // stay in the database.
  await update(copy.localBackupDurable ? { ...sent, blob: undefined } : sent);
  return { ...part, ...sent };
}
