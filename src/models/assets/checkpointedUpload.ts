import { isRecord } from '#base/isRecord.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#i18n/texts.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { MomentAssetUploadTicket } from '#schema/vorlane/moment/v1/asset_upload_pb.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { uploadResponseError } from './uploadAnswers.ts';
import {
  abortUpload,
  completeUpload,
  type FileAnnouncement,
  initiateUpload,
} from './uploadCalls.ts';
import { ObjectStoreRejection, PermanentUploadError, UploadLostError } from './uploadErrors.ts';
import { type MomentAssetUploadOptions, newUploadCheckpoint } from './uploadOptions.ts';

/** The way in which a file reaches the object store: from the page, or through the desktop application. */
export interface UploadTransport {
  announce(): Promise<FileAnnouncement>;
  /** Resolves with false if the object store didn't respond. The file may have arrived nevertheless. */
  send(ticket: MomentAssetUploadTicket): Promise<boolean>;
}

/** The result of completing an upload. If the file or the upload itself is missing, `failure` is the service's error. */
type Completion = { asset: MomentAsset } | { missing: 'object' | 'upload'; failure: unknown };

/**
 * Returns why the service cannot complete an upload: the file or the upload itself is missing. Undefined for any other
 * error.
 */
function findMissing(failure: unknown, uploadId?: string): 'object' | 'upload' | undefined {
  const metadata = errorBody(failure)?.metadata;
  if (!isRecord(metadata) || metadata.upload_id !== uploadId) return undefined;
  if (metadata.upload_state === 'object_missing') return 'object';
  const isClosed = ['expired', 'aborted', 'cleaning'].includes(String(metadata.upload_state));
  return isClosed ? 'upload' : undefined;
}

/** Uploads a file, and continues where an earlier attempt ended. Each checkpoint is stored before the next step. */
export async function uploadWithCheckpoint(
  transport: UploadTransport,
  { signal, onProgress, onCheckpoint, checkpoint: saved }: MomentAssetUploadOptions,
): Promise<MomentAsset> {
  let checkpoint = saved?.clientUploadKey ? { ...saved } : newUploadCheckpoint();

  async function storeCheckpoint(next: UploadCheckpoint): Promise<void> {
    checkpoint = next;
    await onCheckpoint?.({ ...next });
  }

  async function complete(): Promise<Completion> {
    const uploadId = checkpoint.uploadId!;
    try {
      const asset = await completeUpload(uploadId, signal);
      onProgress?.(1);
      return { asset };
    } catch (failure) {
      const missing = findMissing(failure, uploadId);
      if (!missing) throw failure;
      return { missing, failure };
    }
  }

  /**
   * Handles a file that the object store has refused. An earlier attempt may have stored the file, so try to complete
   * the upload first. Returns undefined if the service has closed the upload, because a new upload may succeed.
   */
  async function completeRefused(refusal: ObjectStoreRejection): Promise<MomentAsset | undefined> {
    const completion = await complete();
    if ('asset' in completion) return completion.asset;
    const isClosed = completion.missing === 'upload';
    if (!isClosed) await abortUpload(checkpoint.uploadId!).catch(() => {});
    await storeCheckpoint(newUploadCheckpoint());
    if (isClosed) return undefined;
    throw refusal;
  }

  /** Returns undefined if the object store has refused the file because the upload has expired. */
  async function send(file: FileAnnouncement): Promise<MomentAsset | undefined> {
    const { clientUploadKey } = checkpoint;
    const ticket = await initiateUpload(file, clientUploadKey, signal);
    const { uploadId } = ticket;
    if (checkpoint.uploadId && checkpoint.uploadId !== uploadId)
      throw uploadResponseError('ticket', 'upload_id_changed');
    await storeCheckpoint({ clientUploadKey, uploadId, objectUploaded: false });

    try {
      const objectUploaded = await transport.send(ticket);
      await storeCheckpoint({ clientUploadKey, uploadId, objectUploaded });
      if (objectUploaded) onProgress?.(1);
    } catch (failure) {
      if (!(failure instanceof ObjectStoreRejection)) throw failure;
      return completeRefused(failure);
    }
    const completion = await complete();
    if ('asset' in completion) return completion.asset;
    const { missing, failure } = completion;
    if (missing === 'upload') throw failure;
    await storeCheckpoint({ clientUploadKey, uploadId, objectUploaded: false });
    throw new UploadLostError(t('errors.uploadFailed'), { cause: failure });
  }

  await storeCheckpoint(checkpoint);
  onProgress?.(0);
  if (checkpoint.uploadId) {
    const completion = await complete();
    if ('asset' in completion) return completion.asset;
    const isUploadMissing = completion.missing === 'upload';
    await storeCheckpoint(
      isUploadMissing ? newUploadCheckpoint() : { ...checkpoint, objectUploaded: false },
    );
  }
  const file = await transport.announce();
  // If the service has closed the first upload, send the file once more with a new one.
  const asset = (await send(file)) ?? (await send(file));
  if (!asset) throw new PermanentUploadError(t('errors.uploadFailed'));
  return asset;
}
