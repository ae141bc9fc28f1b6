import { holdLock, ifFree } from '#base/locks.ts';
import { storedTexts } from '#base/stored.ts';
import type { LocalRecordingStore } from '#hosts/desktop/adapters.ts';
import type { LocalRecording } from '#hosts/desktop/localRecording.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { captureLock } from '../copies/locks.ts';

/**
 * Locks the file of a recording until this window is closed. Called before the file is created, because `listFinished`
 * deletes empty files that aren't locked.
 */
export const holdLocalRecording = async (idempotencyKey: string): Promise<void> =>
  void (await holdLock(captureLock(idempotencyKey)));

/** Ids of incomplete files that must be deleted, because their recordings were saved from memory. */
const replaced = storedTexts('vorlane.replaced-recordings');
const mostReplaced = 100;

/**
 * Deletes a file whose recording is saved elsewhere. If the drive is disconnected, the file is deleted when the drive
 * is back.
 */
export function discardReplaced(store: LocalRecordingStore, id: string): void {
  replaced.write([...replaced.read(), id].slice(-mostReplaced));
  store.discardActive(id).catch(() => {});
}

/**
 * Finishes a file that the application was writing when it was closed. Deletes the file if it is empty or was replaced.
 */
async function finish(
  store: LocalRecordingStore,
  recording: LocalRecording,
): Promise<LocalRecording | undefined> {
  try {
    const isReplaced = replaced.read().includes(recording.id);
    const finished = isReplaced ? null : await store.finalizeActive(recording.id, {});
    if (!finished) await store.discardActive(recording.id);
    return finished ?? undefined;
  } catch (failure) {
    // Return the recording as it is, so that the user can try again.
    reportUnexpectedError(failure);
    return recording;
  }
}

/** Returns the recordings on the disk that wait for their upload, except for those still being recorded. */
export async function listFinished(
  store: LocalRecordingStore,
  userId: string,
): Promise<LocalRecording[]> {
  const finished = (await store.listPending(userId)).map(async (recording) => {
    if (!recording.isUnfinished) return recording;
    return (await ifFree(captureLock(recording.idempotencyKey), () => finish(store, recording)))
      ?.result;
  });
  return (await Promise.all(finished)).filter((recording) => recording !== undefined);
}
