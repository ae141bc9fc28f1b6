import { acquireControlLease } from './controlLease.ts';
import type { RecordingControlOwnership } from './controlOwnership.ts';

/** What this page controls: it never takes a key twice. */
const held = new Set<string>();

/** Takes the control of a recording, unless another page has it, or this one already. */
export async function acquireRecordingControl(
  key: string,
): Promise<RecordingControlOwnership | undefined> {
  if (held.has(key)) return undefined;
  return navigator.locks ? acquireWebLock(key) : acquireControlLease(key, held);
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
            control.abort();
            letGo();
          },
        });
      });
    };
    navigator.locks
      .request(`vorlane-recording-control:${key}`, { ifAvailable: true }, hold)
      .catch(reject);
  });
}
