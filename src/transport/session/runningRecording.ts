/** Whichever page records holds a lock of this name, followed by the id of its recording. */
export const recordingLock = 'vorlane-recording-control:';

/** Whether any page on this device records: that recording, or without an id whichever. */
export async function isDeviceRecording(recordingId = ''): Promise<boolean> {
  const locks = await navigator.locks?.query();
  return Boolean(locks?.held?.some(({ name }) => name?.startsWith(recordingLock + recordingId)));
}
