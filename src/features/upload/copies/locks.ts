import { ifFree } from '#base/locks.ts';

export const captureLock = (localId: string) => `vorlane-recording-capture:${localId}`;
/** Whoever has it sends the recording; the others wait. */
export const syncLock = (localId: string) => `vorlane-recording-sync:${localId}`;

/** Whether a window records this right now. */
export const isRecordingCaptureLockHeld = async (localId: string): Promise<boolean> =>
  !(await ifFree(captureLock(localId), async () => {}).catch(() => ({})));
