import { hasRoomFor } from '#base/hasRoomFor.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { FallbackMoment } from '../copies/copy.ts';
import { keepInMemory, showProgress } from '../copies/copyCache.ts';
import { keepFile } from '../copies/keepFile.ts';
import { syncLock } from '../copies/locks.ts';
import { mayPassLater } from '../service/retryable.ts';
import { deliver } from './deliver.ts';
import { deleteWithUpload } from './discard.ts';

/** Timeout for the database. The import doesn't need its copy. */
const patienceMs = 5000;

/**
 * Uploads an imported file with `send`, and keeps a copy in case the upload is interrupted. Returns undefined if the
 * upload will continue from the copy.
 */
export async function keepWhileSent<Result>(
  file: File,
  fallbackMoment: FallbackMoment,
  send: (checkpoint: UploadCheckpoint, onProgress?: (fraction: number) => void) => Promise<Result>,
): Promise<Result | undefined> {
  const ownerId = accessTokenUserId();
  const isSameSession = sessionGuard();
  const uploadCheckpoint = { clientUploadKey: fallbackMoment.idempotencyKey };
  const hasRoom = await hasRoomFor(file.size).catch(() => false);
  if (ownerId === undefined || !hasRoom) return send(uploadCheckpoint);
  const localId = `recovery-${randomUuid()}`;
  // Other windows must not upload the copy at the same time.
  const unlock = await holdLock(syncLock(localId));
  keepInMemory(localId, { isSendingFile: true });
  const fileFields = { localId, ownerId, file, durationSec: 0, fallbackMoment, uploadCheckpoint };
  // On a full disk, the file is uploaded without a copy.
  const keeping = keepFile(fileFields).then(
    () => true,
    () => false,
  );

  function releaseCopy(): void {
    keepInMemory(localId, { isSendingFile: undefined });
    unlock();
  }
  async function deleteCopy(): Promise<void> {
    await keeping;
    await deleteWithUpload(localId).catch(() => {});
    releaseCopy();
  }
  /** Uploads the copy like any other recording. Resolves to whether that has begun. */
  async function uploadCopy(): Promise<boolean> {
    const isKept = await keeping;
    releaseCopy();
    // After a sign-out, the upload goes on at the user's next sign-in.
    if (!isKept || !isSameSession()) return false;
    void deliver(localId).catch(() => {});
    return true;
  }
  function showSent(fraction: number): void {
    if (isSameSession()) showProgress(localId, fraction);
  }

  try {
    const result = await send(uploadCheckpoint, showSent);
    await withSoftTimeout(deleteCopy(), patienceMs);
    return result;
  } catch (failure) {
    const isRefused = isSameSession() && !mayPassLater(failure);
    if (isRefused) await withSoftTimeout(deleteCopy(), patienceMs);
    else if (await withSoftTimeout(uploadCopy(), patienceMs)) return undefined;
    throw failure;
  }
}
