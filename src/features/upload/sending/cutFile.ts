import { baseMimeType } from '#base/baseMimeType.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { change } from '../record/copiesOnDisk.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import { abortUploadIfThere } from './discard.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';
import { buildRecordingMultipartPlan } from './multipartPlan.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Makes a copy that is too long to be sent whole ready to be sent all the same. */
export async function cutFile(
  work: RecordingWork,
  copy: RecordingUploadRecoveryRecord,
  pieces?: SegmentedRecordingManifest,
): Promise<void> {
  const { file } = copy;
  // Raw sound cannot be sent in parts, and takes a tenth of the room in another form.
  if (baseMimeType(file.type) === 'audio/wav') {
    const { convertToMp3File } = await import('#features/microphone/audio/mp3File.ts');
    const shorter = await work.after(convertToMp3File(file, file.name, work.signal));
    await change(copy, { file: shorter, uploadCheckpoint: newUploadCheckpoint() });
    return;
  }
  const { manifest, parts } = buildRecordingMultipartPlan(copy, work.localId, pieces);
  await work.after(change(copy, { segmentedLocalId: work.localId }));
  if (pieces?.recordingUploadId)
    await work.after(abortUploadIfThere(pieces.recordingUploadId, work.signal));
  await work.after(segmentedRecordings.replaceRecording(manifest, parts));
}
