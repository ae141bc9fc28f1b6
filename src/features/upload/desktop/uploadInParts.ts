import { abortableDelay } from '#base/abortable.ts';
import { baseMimeType } from '#base/baseMimeType.ts';
import { limitConcurrency } from '#base/limitConcurrency.ts';
import { UploadLostError } from '#models/assets/uploadErrors.ts';
import {
  type MomentAssetUploadOptions,
  newUploadCheckpoint,
} from '#models/assets/uploadOptions.ts';
import { type MomentAsset, parseMomentAsset } from '#models/moments/moment.ts';
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { t } from '#i18n/texts.ts';
import { RECORDING_AUDIO_BITS_PER_SECOND } from '../copies/limits.ts';
import { recordingMultipartUploadConcurrency } from '../sending/multipart.ts';
import {
  completeRecordingMultipartUpload,
  createRecordingUpload,
  getRecordingMultipartLimits,
  getRecordingUpload,
  listRecordingMultipartParts,
  requestRecordingMultipartPartTicket,
} from '../service/calls.ts';
import { putRecordingMultipartPart, recordingPartContentMd5 } from '../service/transfers.ts';

const partSizeBytes = 8 * 1024 * 1024;
const nextLookMs = 2000;

/** Sends the parts that the service does not have yet. */
async function sendParts(
  uploadId: string,
  file: File,
  { durationSec, signal, onProgress }: MomentAssetUploadOptions,
): Promise<void> {
  const { recommendedConcurrentPartUploads } = await getRecordingMultipartLimits(uploadId, signal);
  const there = await listRecordingMultipartParts(uploadId, signal);
  const parts = Array.from({ length: Math.ceil(file.size / partSizeBytes) }, (_, index) => {
    const start = index * partSizeBytes;
    const bytes = file.slice(start, start + partSizeBytes, file.type);
    return { partNumber: index + 1, sizeBytes: bytes.size, bytes };
  });
  let sentBytes = 0;
  const send = async ({ partNumber, sizeBytes, bytes }: (typeof parts)[number]) => {
    signal?.throwIfAborted();
    const isThere = there.some(
      (part) => part.partNumber === partNumber && Number(part.sizeBytes) === sizeBytes,
    );
    if (!isThere) {
      const contentMd5 = await recordingPartContentMd5(bytes, signal);
      const part = { partNumber, sizeBytes, contentMd5 };
      const ticket = await requestRecordingMultipartPartTicket(uploadId, part, signal);
      if (!ticket) throw new Error('Recording multipart part ticket is missing');
      await putRecordingMultipartPart(ticket, bytes, signal);
    }
    sentBytes += sizeBytes;
    onProgress?.(sentBytes / file.size);
  };
  const inTurn = limitConcurrency(
    recordingMultipartUploadConcurrency(recommendedConcurrentPartUploads),
  );
  const sending = await Promise.allSettled(parts.map((part) => inTurn(() => send(part))));
  // The next try must not meet parts that are still on their way.
  const failed = sending.find(({ status }) => status === 'rejected') as PromiseRejectedResult;
  if (failed) throw failed.reason;
  // Nobody knows how long it is where the application went away in the middle.
  const seconds = durationSec ?? (file.size * 8) / RECORDING_AUDIO_BITS_PER_SECOND;
  await completeRecordingMultipartUpload(uploadId, parts, Math.round(seconds * 1000), signal);
}

/** Waits until the service has made one file of the parts. */
async function untilWhole(uploadId: string, signal?: AbortSignal): Promise<RecordingUpload> {
  for (;;) {
    const upload = await getRecordingUpload(uploadId, signal);
    if (upload.status !== Status.FINALIZING && upload.status !== Status.UNSPECIFIED) return upload;
    await abortableDelay(nextLookMs, signal);
  }
}

/** Sends a recording that is too long for one upload. Another try goes on where this one has ended. */
export async function uploadInParts(
  file: File,
  startedAt: string,
  options: MomentAssetUploadOptions,
): Promise<MomentAsset> {
  const { signal, checkpoint = newUploadCheckpoint(), onCheckpoint } = options;
  await onCheckpoint?.(checkpoint);
  const mimeType = baseMimeType(file.type);
  const about = { idempotencyKey: checkpoint.clientUploadKey, startedAt, mimeType };
  const { recordingUploadId: id } = await createRecordingUpload(
    { ...about, filename: file.name },
    signal,
  );
  const { status } = await getRecordingUpload(id, signal);
  if (status === Status.OPEN) await sendParts(id, file, options);
  const { asset, processingError } = await untilWhole(id, signal);
  if (asset) return parseMomentAsset(asset);
  // It has lapsed, or could not be put together: the next try is another upload.
  await onCheckpoint?.(newUploadCheckpoint());
  throw new UploadLostError(processingError?.message || t('errors.uploadFailed'));
}
