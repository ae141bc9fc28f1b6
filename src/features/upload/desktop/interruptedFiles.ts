import { holdLock, ifFree } from '#base/locks.ts';
import { storedTexts } from '#base/stored.ts';
import type { LocalRecordingStore } from '#hosts/desktop/adapters.ts';
import type { LocalRecording } from '#hosts/desktop/localRecording.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { captureLock } from '../copies/locks.ts';

/** Tells all windows that this one writes the file. Once the window is gone, the next one may finish it. */
export const holdLocalRecording = async (id: string): Promise<void> =>
  void (await holdLock(captureLock(id)));

/** Files that lack the end of their recording, which was saved without them: their drive was away. */
const replaced = storedTexts('vorlane.replaced-recordings');
const mostReplaced = 100;

/** Deletes a file whose recording is safe elsewhere, if need be when its drive is back. */
export function discardReplaced(store: LocalRecordingStore, id: string): void {
  replaced.write([...replaced.read(), id].slice(-mostReplaced));
  store.discardActive(id).catch(() => {});
}

/** The application went away in the middle. A file that was never written to is no recording. */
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
    // It waits with the others, and the user can try again.
    reportUnexpectedError(failure);
    return recording;
  }
}

/** The recordings on the disk that wait for their upload, but for those that are still being made. */
export async function listFinished(
  store: LocalRecordingStore,
  userId: string,
): Promise<LocalRecording[]> {
  const finished = (await store.listPending(userId)).map(async (recording) => {
    if (!recording.isUnfinished) return recording;
    return (await ifFree(captureLock(recording.id), () => finish(store, recording)))?.result;
  });
  return (await Promise.all(finished)).filter((recording) => recording !== undefined);
}
