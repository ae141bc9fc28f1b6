import { recordingLock } from '#transport/session/runningRecording.ts';
import { type RecordingControlOwnership, acquireControlLease } from './controlLease.ts';

/** The keys that this page controls. It can't take control of the same key twice. */
const held = new Set<string>();
/**
 * Locks that are being released. The browser needs a moment for that, and the next request of this page waits for it.
 */
const leaving = new Map<string, Promise<unknown>>();

/** Takes control of a recording. Returns undefined if another page or this page already controls it. */
export async function acquireRecordingControl(
  key: string,
): Promise<RecordingControlOwnership | undefined> {
  if (!navigator.locks) return held.has(key) ? undefined : acquireControlLease(key, held);
  await leaving.get(key);
  return held.has(key) ? undefined : acquireWebLock(key);
}

function acquireWebLock(key: string): Promise<RecordingControlOwnership | undefined> {
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null): Promise<void> | void => {
      if (!lock) return resolve(undefined);
      return new Promise<void>((letGo) => {
        const control = new AbortController();
        held.add(key);
        resolve({
          signal: control.signal,
          isOwned: () => !control.signal.aborted,
          release() {
            if (control.signal.aborted) return;
            held.delete(key);
            leaving.set(key, freed);
            control.abort();
            letGo();
          },
        });
      });
    };
    const freed = navigator.locks
      .request(`${recordingLock}${key}`, { ifAvailable: true }, hold)
      .then(() => leaving.delete(key), reject);
  });
}
