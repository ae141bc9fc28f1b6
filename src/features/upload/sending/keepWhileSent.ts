import { hasRoomFor } from '#base/hasRoomFor.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { fileIdOf } from '../record/fileIds.ts';
import { keepFile } from '../record/keepFile.ts';
import { copyLock, syncLock } from '../record/locks.ts';
import type { FallbackMoment } from '../record/copy.ts';
import { discardRecording } from './discard.ts';

/** In milliseconds. The import goes on without a database that answers nothing. */
const patience = 5000;

/**
 * Keeps a copy of an imported file while this page sends it. Should the page be lost, the next one ends the same upload,
 * and asks for the same moment.
 */
export async function keepWhileSent<Result>(
  file: File,
  fallbackMoment: FallbackMoment,
  send: (checkpoint: UploadCheckpoint) => Promise<Result>,
): Promise<Result> {
  const ownerId = currentUserId();
  const isSameSession = sessionGuard();
  const uploadCheckpoint = { clientUploadKey: fallbackMoment.idempotencyKey };
  const hasRoom = await hasRoomFor(file.size).catch(() => false);
  if (ownerId === undefined || !hasRoom) return send(uploadCheckpoint);
  const localId = `recovery-${randomUuid()}`;
  const locks = [syncLock(localId), copyLock(fileIdOf(localId))];
  const releases = await Promise.all(locks.map(holdLock));
  // A full disk is no reason not to send the file.
  const kept = keepFile({
    localId,
    ownerId,
    file,
    durationSec: 0,
    fallbackMoment,
    uploadCheckpoint,
    isUnderWay: true,
  }).catch(() => {});
  const sending = send(uploadCheckpoint);
  // It goes on when its user is back.
  const isCutShort = sending.then(
    () => false,
    () => !isSameSession(),
  );
  const letGo = async () => {
    await kept;
    if (!(await isCutShort)) await discardRecording(localId).catch(() => {});
    for (const release of releases) release();
  };
  try {
    return await sending;
  } finally {
    await withSoftTimeout(letGo(), patience);
  }
}
