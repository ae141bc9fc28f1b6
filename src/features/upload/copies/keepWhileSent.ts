import { hasRoomFor } from '#base/hasRoomFor.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import { markRecordingUploadRecoveryRequest } from './marks.ts';
import type { FallbackMoment } from './records.ts';
import { registerRecordingUploadRecovery } from './register.ts';
import { copyLock } from './send.ts';

/** In milliseconds. The import goes on without a database that answers nothing. */
const patience = 5000;

/** Tells the next page in which words the service is asked for the moment now. */
export type NoteRequest = (asset: MomentAsset, moment: FallbackMoment) => Promise<unknown>;

/**
 * Keeps a copy of an imported file while this page sends it. Should the page be lost, the next one makes the moment of it:
 * the same one, as long as this page notes what it asks for before it does.
 */
export async function keepWhileSent<Result>(
  file: File,
  fallbackMoment: Omit<FallbackMoment, 'idempotencyKey'>,
  send: (note: NoteRequest) => Promise<Result>,
): Promise<Result> {
  const ownerId = currentUserId();
  const hasRoom = await hasRoomFor(file.size).catch(() => false);
  if (ownerId === undefined || !hasRoom) return send(async () => {});
  const recoveryId = randomUuid();
  const release = await holdLock(copyLock(recoveryId));
  const input = { recoveryId, ownerId, file, durationSec: 0, fallbackMoment };
  // A full disk is no reason not to send the file.
  const kept = registerRecordingUploadRecovery({ ...input, state: 'STANDBY' }).catch(() => {});
  const note: NoteRequest = (asset, moment) =>
    withSoftTimeout(
      kept.then(() => markRecordingUploadRecoveryRequest(recoveryId, asset, moment)),
      patience,
    );
  const letGo = async () => {
    await kept;
    await completeRecordingUploadRecovery(recoveryId);
    release();
  };
  try {
    return await send(note);
  } finally {
    await withSoftTimeout(letGo(), patience);
  }
}
