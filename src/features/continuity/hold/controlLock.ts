import { recordingLock } from '#transport/session/runningRecording.ts';
import { type RecordingControlOwnership, acquireControlLease } from './controlLease.ts';

/** The keys of the locks that this page has. A page can't take the same lock twice. */
const heldLocks = new Set<string>();
/** The locks that this page is releasing. A new request for the same lock waits for the release. */
const releasing = new Map<string, Promise<unknown>>();

/** Takes control of a recording. Returns undefined if another page or this page already controls it. */
export async function acquireRecordingControl(
  key: string,
): Promise<RecordingControlOwnership | undefined> {
  if (!navigator.locks) return heldLocks.has(key) ? undefined : acquireControlLease(key, heldLocks);
  await releasing.get(key);
  return heldLocks.has(key) ? undefined : acquireWebLock(key);
}

function acquireWebLock(key: string): Promise<RecordingControlOwnership | undefined> {
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null): Promise<void> | void => {
      if (!lock) return resolve(undefined);
      return new Promise<void>((letGo) => {
        const control = new AbortController();
        heldLocks.add(key);
        resolve({
          signal: control.signal,
          isOwned: () => !control.signal.aborted,
          release() {
            if (control.signal.aborted) return;
            heldLocks.delete(key);
            releasing.set(key, freed);
            control.abort();
            letGo();
          },
        });
      });
    };
    const freed = navigator.locks
      .request(`${recordingLock}${key}`, { ifAvailable: true }, hold)
      .then(() => releasing.delete(key), reject);
  });
}
