/** Whichever page records holds a lock of this name, followed by the id of its recording. */
export const recordingLock = 'vorlane-recording-control:';

/** Whether any page on this device records. */
export async function isDeviceRecording(): Promise<boolean> {
  const locks = await navigator.locks?.query();
  return Boolean(locks?.held?.some(({ name }) => name?.startsWith(recordingLock)));
}
