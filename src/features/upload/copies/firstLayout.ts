import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { StoredFile } from './storedFile.ts';

/**
 * Converts a recording that was stored by version 1 of the database. That version didn't store the owner. Returns
 * undefined if the recording is already in its moment.
 */
export function fileFromFirstLayout(stored: unknown): StoredFile | undefined {
  if (!isRecord(stored)) return undefined;
  const { momentId, blob, filename, mimeType, lastModified, durationSec } = stored;
  if (!isId(momentId) || !(blob instanceof Blob) || stored.attached === true) return undefined;
  return {
    recoveryId: `legacy-moment-${momentId}`,
    ownerId: 0,
    momentId,
    blob,
    filename: typeof filename === 'string' ? filename : 'recording.webm',
    mimeType: typeof mimeType === 'string' ? mimeType : blob.type,
    lastModified: Number.isFinite(lastModified) ? Number(lastModified) : Date.now(),
    durationSec: Number.isFinite(durationSec) ? Number(durationSec) : 0,
    uploadCheckpoint: newUploadCheckpoint(),
    realtimeFinalized: false,
    createdAt: Date.now(),
  };
}
