import { completeManagedRecordingUploadRecovery } from '#features/upload/copies/complete.ts';

/** Drops what waits on this device to be sent to a moment. A copy that stays is found again, and can be deleted by hand. */
export const dropUnsentRecording = (momentId: number): Promise<void> =>
  completeManagedRecordingUploadRecovery(momentId).catch(() => {});
