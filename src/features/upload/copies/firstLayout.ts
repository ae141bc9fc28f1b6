import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { never, type StoredFile } from './storedFile.ts';

/** Converts a recording that was stored by version 1 of the database. That version didn't store the owner. */
export function fileFromFirstLayout(stored: unknown): StoredFile | undefined {
  if (!isRecord(stored)) return undefined;
  const { momentId, blob, filename, mimeType, lastModified, durationSec, asset } = stored;
  if (!isId(momentId) || !(blob instanceof Blob)) return undefined;
  return {
    recoveryId: `legacy-moment-${momentId}`,
    ownerId: 0,
    momentId,
    blob,
    filename: typeof filename === 'string' ? filename : 'recording.webm',
    mimeType: typeof mimeType === 'string' ? mimeType : blob.type,
    lastModified: Number.isFinite(lastModified) ? Number(lastModified) : Date.now(),
    durationSec: Number.isFinite(durationSec) ? Number(durationSec) : 0,
    newMomentConfirmed: false,
    uploadCheckpoint: newUploadCheckpoint(),
    asset: isRecord(asset) ? (asset as unknown as MomentAsset) : undefined,
    attached: stored.attached === true,
    tries: 0,
    cloudProcessing: false,
    multipartUploading: false,
    realtimeFinalized: false,
    partial: false,
    createdAt: Date.now(),
    expiresAt: never,
  };
}
