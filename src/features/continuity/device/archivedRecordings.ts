import { keptRecordingPrefix, type StoredRecording, parseRecord } from './storedRecording.ts';

/** Changes what is stored of a recording that is never continued. Others belong to the page that controls them. */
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

/** Notes that the stored audio of a recording has reached the service. `force`: even if some of it was missing before. */
export const markPcmRecovered = (userId: number, recordingId: string, force = false): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery }) =>
    incompleteMediaRecovery && !force ? {} : { pcmRecoveryDelivered: true },
  );

/** Notes that what was uploaded lacks some of the stored audio. */
export const markIncompleteMediaRecovery = (userId: number, recordingId: string): void =>
  changeArchived(userId, recordingId, ({ incompleteMediaRecovery, pcmRecoveryDelivered }) => ({
    incompleteMediaRecovery: true,
    pcmRecoveryDelivered: incompleteMediaRecovery === true && pcmRecoveryDelivered === true,
  }));
