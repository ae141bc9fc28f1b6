import { holdLock, ifFree } from '#base/locks.ts';

export const captureLock = (localId: string) => `vorlane-recording-capture:${localId}`;
export const syncLock = (localId: string) => `vorlane-recording-sync:${localId}`;

/** Whether a window records this right now. */
export const isRecordingCaptureLockHeld = async (localId: string): Promise<boolean> =>
  !(await ifFree(captureLock(localId), async () => {}).catch(() => ({})));

/** Works on the upload of a recording while no window else does. */
export async function whileSyncing<Result>(
  localId: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const release = await holdLock(syncLock(localId));
  try {
    return await work();
  } finally {
    release();
  }
}
