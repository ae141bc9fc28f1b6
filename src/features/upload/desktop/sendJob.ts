import { abortableDelay } from '#base/abortable.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import {
  isUploadQueueFull,
  MAX_DIRECT_UPLOAD_BYTES,
  PermanentUploadError,
} from '#models/assets/uploadErrors.ts';
import type { MomentAssetUploadOptions } from '#models/assets/uploadOptions.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { addRecordedAudio, createRecordedMoment } from '../sending/recordedMoment.ts';
import type { RecordingUploadJob } from './job.ts';
import { uploadInParts } from './uploadInParts.ts';

type Update = (changes: Partial<RecordingUploadJob>) => void;

/** Repeats the work while the user's upload queue on the service is full. */
async function untilQueueHasRoom<Result>(
  work: () => Promise<Result>,
  update: Update,
  signal: AbortSignal,
): Promise<Result> {
  for (let wait = 5000; ; wait = Math.min(2 * wait, 60_000)) {
    try {
      return await work();
    } catch (failure) {
      if (signal.aborted || !isUploadQueueFull(failure)) throw failure;
      update({ progress: 0, error: t('errors.uploadQueueFull') });
      await abortableDelay(wait, signal);
    }
  }
}

/** Returns the audio of a job, either from memory or from the desktop shell's store. */
export async function readJobFile({
  file,
  localRecordingId,
}: RecordingUploadJob): Promise<File | undefined> {
  if (file || !localRecordingId) return file;
  const stored = await getLocalRecordingStore()?.read(localRecordingId);
  if (!stored) return undefined;
  return new File([stored.bytes], stored.filename, { type: stored.mimeType });
}

async function upload(job: RecordingUploadJob, options: MomentAssetUploadOptions) {
  const { localRecordingId, size, occurredAt } = job;
  const isLong = size > MAX_DIRECT_UPLOAD_BYTES;
  const file = isLong ? await readJobFile(job) : job.file;
  if (isLong && file) return uploadInParts(file, occurredAt, options);
  const source = localRecordingId ? { localRecordingId } : file;
  if (!source) throw new PermanentUploadError(t('errors.localRecordingUnavailable'));
  return momentAssetsApi.uploadMomentAsset(source, 'audio', options);
}

function uploadAudio(
  job: RecordingUploadJob,
  update: Update,
  signal: AbortSignal,
): Promise<MomentAsset> {
  const { localRecordingId } = job;
  // Don't use the job's `idempotencyKey` for the upload: it identifies the moment, and a moment can have several files.
  let checkpoint = job.uploadCheckpoint;
  const send = () =>
    upload(job, {
      signal,
      durationSec: job.durationSec,
      checkpoint,
      onProgress: (progress) =>
        update(progress > 0 ? { progress, error: undefined } : { progress }),
      async onCheckpoint(reached) {
        const isKept =
          !localRecordingId ||
          (await getLocalRecordingStore()?.setUploadCheckpoint(localRecordingId, reached));
        if (isKept === false) throw new Error(t('errors.uploadFailed'));
        checkpoint = reached;
        update({ uploadCheckpoint: reached });
      },
    });
  return untilQueueHasRoom(send, update, signal);
}

async function attach(job: RecordingUploadJob, momentId: number, asset: MomentAsset) {
  try {
    await addRecordedAudio(momentId, asset, job.realtimeFinalized);
  } catch (failure) {
    // An earlier attempt may have added the audio already, although this request was refused.
    const moment = job.realtimeFinalized
      ? await momentsApi.getMoment(momentId).catch(() => undefined)
      : undefined;
    if (!moment?.sources?.some((source) => source.asset_id === asset.id)) throw failure;
  }
}

/** Uploads the audio of a job, adds it to its moment and returns the moment's id. */
export async function sendJob(
  job: RecordingUploadJob,
  update: Update,
  signal: AbortSignal,
): Promise<number> {
  const asset = await uploadAudio(job, update, signal);
  signal.throwIfAborted();
  const momentId = job.managedMomentId ?? (await createRecordedMoment(job));
  signal.throwIfAborted();
  await attach(job, momentId, asset);
  signal.throwIfAborted();
  return momentId;
}
