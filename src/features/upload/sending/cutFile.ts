import { baseMimeType } from '#base/baseMimeType.ts';
import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { requireFile, storeFile } from '../copies/keepFile.ts';
import { holdsPieces } from '../copies/piecesDatabase.ts';
import { abortUploadIfThere } from './discard.ts';
import { buildRecordingMultipartPlan } from './multipartPlan.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Converts uncompressed sound to MP3. Uncompressed sound can't be uploaded in parts, and is ten times larger. */
async function makeShorter(work: RecordingWork, copy: Copy, file: File): Promise<void> {
  const shorter = await work.after(convertToMp3File(file, file.name, work.signal));
  await work.after(storeFile(copy, shorter));
  const { name: filename, type: mimeType } = shorter;
  await work.update({ filename, mimeType, uploadCheckpoint: newUploadCheckpoint() });
}

/** Whether the stored pieces may be deleted. They are needed if the whole file is only in memory. */
const isSafe = async (copy: Copy, file: File): Promise<boolean> =>
  copy.localBackupDurable || (await storeFile(copy, file)) || !(await holdsPieces(copy.localId));

/** Prepares a recording that is too large for a single upload, by compressing it or by dividing it into parts. */
export async function cutFile(work: RecordingWork, copy: Copy): Promise<void> {
  const file = await work.after(requireFile(copy));
  if (baseMimeType(file.type) === 'audio/wav') return makeShorter(work, copy, file);
  const { parts, ...plan } = buildRecordingMultipartPlan(copy, file);
  if (!(await work.after(isSafe(copy, file))))
    throw new DOMException('No room for the whole file', 'QuotaExceededError');
  if (copy.recordingUploadId)
    await work.after(abortUploadIfThere(copy.recordingUploadId, work.signal));
  const latest = (await work.after(recordings.get(copy.localId))) ?? copy;
  await work.after(recordings.replace({ ...latest, ...plan }, parts));
}
