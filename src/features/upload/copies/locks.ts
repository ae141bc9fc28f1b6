import { ifFree } from '#base/locks.ts';

export const captureLock = (localId: string) => `vorlane-recording-capture:${localId}`;
/** Only the window that holds this lock uploads the recording. */
export const syncLock = (localId: string) => `vorlane-recording-sync:${localId}`;

/** Whether any window is working on the recording now. */
export const isRecordingCaptureLockHeld = async (localId: string): Promise<boolean> =>
  !(await ifFree(captureLock(localId), async () => {}).catch(() => ({})));
