import { keptRecordingPrefix, type StoredRecording, parseRecord } from './storedRecording.ts';

/**
 * Changes the stored record of an archived recording. Any other record may be changed only by the page that controls
 * the recording.
 */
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
 * Notes that the stored audio of a recording has reached the service. Without `force`, does nothing if an earlier
 * upload lacked some of the audio.
 */
export const markPcmRecovered = (userId: number, recordingId: string, force = false): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery }) =>
    incompleteMediaRecovery && !force ? {} : { pcmRecoveryDelivered: true },
  );

/** Notes that the uploaded pieces lack some of the audio that is stored here, so that this audio is uploaded, too. */
export const markIncompleteMediaRecovery = (userId: number, recordingId: string): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery, pcmRecoveryDelivered }) => ({
    incompleteMediaRecovery: true,
    pcmRecoveryDelivered: incompleteMediaRecovery === true && pcmRecoveryDelivered === true,
  }));
