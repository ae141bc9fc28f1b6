import { abortableDelay } from '#base/abortable.ts';
import { baseMimeType } from '#base/baseMimeType.ts';
import { limitConcurrency } from '#base/limitConcurrency.ts';
import { t } from '#i18n/texts.ts';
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

/** Uploads the parts that the service doesn't have yet. */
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
  // Report a failure only after all parts have ended. Otherwise the next attempt could meet parts that are still being
  // uploaded.
  const failed = sending.find(({ status }) => status === 'rejected') as PromiseRejectedResult;
  if (failed) throw failed.reason;
  // The duration is unknown if the application was closed during the recording, so estimate it from the size.
  const seconds = durationSec ?? (file.size * 8) / RECORDING_AUDIO_BITS_PER_SECOND;
  await completeRecordingMultipartUpload(uploadId, parts, Math.round(seconds * 1000), signal);
}

/** Waits until the service has joined the parts into one file, or has failed to do so. */
async function untilWhole(uploadId: string, signal?: AbortSignal): Promise<RecordingUpload> {
  for (;;) {
    const upload = await getRecordingUpload(uploadId, signal);
    if (upload.status !== Status.FINALIZING && upload.status !== Status.UNSPECIFIED) return upload;
    await abortableDelay(nextLookMs, signal);
  }
}

/** Uploads a recording that is too large for a single upload. Another attempt uploads only the missing parts. */
export async function uploadInParts(
  file: File,
  startedAt: string,
  options: MomentAssetUploadOptions,
): Promise<MomentAsset> {
  const { signal, checkpoint = newUploadCheckpoint(), onCheckpoint } = options;
  await onCheckpoint?.(checkpoint);
  const mimeType = baseMimeType(file.type);
  const uploadFields = { idempotencyKey: checkpoint.clientUploadKey, startedAt, mimeType };
  const { recordingUploadId: id } = await createRecordingUpload(
    { ...uploadFields, filename: file.name },
    signal,
  );
  const { status } = await getRecordingUpload(id, signal);
  if (status === Status.OPEN) await sendParts(id, file, options);
  const { asset, processingError } = await untilWhole(id, signal);
  if (asset) return parseMomentAsset(asset);
  // The upload has expired, or its parts couldn't be joined. With a new checkpoint, the next attempt starts a new
  // upload.
  await onCheckpoint?.(newUploadCheckpoint());
  throw new UploadLostError(processingError?.message || t('errors.uploadFailed'));
}
