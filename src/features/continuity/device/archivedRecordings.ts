import { keptRecordingPrefix, type StoredRecording, parseRecord } from './storedRecording.ts';

/** Changes the stored record of an archived recording. Other records belong to the page that controls the recording. */
function changeArchived(
  userId: number,
  recordingId: string,
  change: (record: StoredRecording) => object,
): void {
  const key = keptRecordingPrefix(userId) + recordingId;
  const record = parseRecord(recordingId, localStorage.getItem(key));
  const isArchived = record?.recoveryOnly === true || record?.orphanedMomentId !== undefined;
  if (record && isArchived)
    localStorage.setItem(key, JSON.stringify({ ...record, ...change(record) }));
}

/**
 * Notes that the stored audio of a recording has been uploaded. Without `force`, skips recordings with an incomplete
 * upload.
 */
export const markPcmRecovered = (userId: number, recordingId: string, force = false): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery }) =>
    incompleteMediaRecovery && !force ? {} : { pcmRecoveryDelivered: true },
  );

/** Notes that the upload of a recording was incomplete, so that the audio on this device is uploaded, too. */
export const markIncompleteMediaRecovery = (userId: number, recordingId: string): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery, pcmRecoveryDelivered }) => ({
    incompleteMediaRecovery: true,
    pcmRecoveryDelivered: incompleteMediaRecovery === true && pcmRecoveryDelivered === true,
  }));
