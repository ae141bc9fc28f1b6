import { hasRoomFor } from '#base/hasRoomFor.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { copyLock, syncLock } from '../record/locks.ts';
import { recordingIdOf } from '../record/copiesAtHand.ts';
import type { FallbackMoment } from '../record/copy.ts';
import { registerRecordingUploadRecovery } from '../record/registerCopy.ts';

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
  const uploadCheckpoint = { clientUploadKey: fallbackMoment.idempotencyKey };
  const hasRoom = await hasRoomFor(file.size).catch(() => false);
  if (ownerId === undefined || !hasRoom) return send(uploadCheckpoint);
  const recoveryId = randomUuid();
  const localId = recordingIdOf({ recoveryId });
  const releases = await Promise.all([syncLock(localId), copyLock(recoveryId)].map(holdLock));
  // A full disk is no reason not to send the file.
  const kept = registerRecordingUploadRecovery({
    recoveryId,
    ownerId,
    file,
    durationSec: 0,
    fallbackMoment,
    uploadCheckpoint,
    state: 'STANDBY',
  }).catch(() => {});
  const letGo = async () => {
    await kept;
    const { forgetRecording } = await import('./forgetRecording.ts');
    await forgetRecording(localId).catch(() => {});
    for (const release of releases) release();
  };
  try {
    return await send(uploadCheckpoint);
  } finally {
    await withSoftTimeout(letGo(), patience);
  }
}
