import { recordingLock } from '#transport/session/runningRecording.ts';
import { type RecordingControlOwnership, acquireControlLease } from './controlLease.ts';

/** What this page controls: it never takes a key twice. */
const held = new Set<string>();
/** The browser takes a moment to free a lock; whoever asks again on this page waits for it. */
const leaving = new Map<string, Promise<unknown>>();

/** Takes the control of a recording, unless another page has it, or this one already. */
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
