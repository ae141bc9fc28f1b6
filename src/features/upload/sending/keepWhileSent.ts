import { hasRoomFor } from '#base/hasRoomFor.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { keepInMemory, showProgress } from '../copies/copyCache.ts';
import { keepFile } from '../copies/keepFile.ts';
import { syncLock } from '../copies/locks.ts';
import type { FallbackMoment } from '../copies/copy.ts';
import { mayPassLater } from '../service/retryable.ts';
import { deliver } from './deliver.ts';
import { discardRecording } from './discard.ts';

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
  const ownerId = currentUserId();
  const isSameSession = sessionGuard();
  const uploadCheckpoint = { clientUploadKey: fallbackMoment.idempotencyKey };
  const hasRoom = await hasRoomFor(file.size).catch(() => false);
  if (ownerId === undefined || !hasRoom) return send(uploadCheckpoint);
  const localId = `recovery-${randomUuid()}`;
  // Other windows must not upload the copy at the same time.
  const release = await holdLock(syncLock(localId));
  keepInMemory(localId, { isSendingFile: true });
  const fileFields = { localId, ownerId, file, durationSec: 0, fallbackMoment, uploadCheckpoint };
  // On a full disk, the file is uploaded without a copy.
  const keeping = keepFile(fileFields).then(
    () => true,
    () => false,
  );
  const letGo = async (isSentLater: boolean) => {
    const isKept = await keeping;
    if (!isSentLater) await discardRecording(localId).catch(() => {});
    keepInMemory(localId, { isSendingFile: undefined });
    release();
    // After a sign-out, the upload goes on at the user's next sign-in.
    if (isSentLater && isKept && isSameSession()) void deliver(localId).catch(() => {});
    return isKept;
  };
  const showSent = (fraction: number) => {
    if (isSameSession()) showProgress(localId, fraction);
  };
  try {
    const result = await send(uploadCheckpoint, showSent);
    await withSoftTimeout(letGo(false), patienceMs);
    return result;
  } catch (failure) {
    const isSentLater = !isSameSession() || mayPassLater(failure);
    const isKept = await withSoftTimeout(letGo(isSentLater), patienceMs);
    if (isSentLater && isKept && isSameSession()) return undefined;
    throw failure;
  }
}
