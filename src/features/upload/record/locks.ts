import { ifFree } from '#base/locks.ts';

export const captureLock = (localId: string) => `vorlane-recording-capture:${localId}`;
/** Whoever has it sends the recording; the others wait. */
export const syncLock = (localId: string) => `vorlane-recording-sync:${localId}`;
/** Windows of earlier versions, which may still be open, send a whole file under this one. */
export const copyLock = (recoveryId: string) => `vorlane-recording-copy:${recoveryId}`;

/** Whether a window records this right now. */
export const isRecordingCaptureLockHeld = async (localId: string): Promise<boolean> =>
  !(await ifFree(captureLock(localId), async () => {}).catch(() => ({})));
