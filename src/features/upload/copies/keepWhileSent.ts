import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import type { FallbackMoment } from './records.ts';
import { registerRecordingUploadRecovery } from './register.ts';
import { copyLock } from './send.ts';

/** Keeps a copy of a sound file while this page sends it. Should the page be lost, the next one makes the moment of it. */
export async function keepWhileSent<Result>(
  file: File,
  fallbackMoment: Omit<FallbackMoment, 'idempotencyKey'>,
  send: () => Promise<Result>,
): Promise<Result> {
  const ownerId = accessTokenUserId();
  if (ownerId === undefined) return send();
  const recoveryId = randomUuid();
  const release = await holdLock(copyLock(recoveryId));
  const input = { recoveryId, ownerId, file, durationSec: 0, fallbackMoment };
  // A full disk is no reason not to send the file.
  const kept = registerRecordingUploadRecovery({ ...input, state: 'STANDBY' }).catch(() => {});
  try {
    return await send();
  } finally {
    await kept;
    await completeRecordingUploadRecovery(recoveryId);
    release();
  }
}
