import { deleteReplaysOf } from '#features/organizer/replayUpload/stagedReplays.ts';
import { deleteRecordingsOf as deleteSoundOf } from '#features/upload/recovery/deleteRecordings.ts';

/** Deletes a user's recordings and broadcast videos from this device. */
export const deleteRecordingsOf = (userId: number): Promise<unknown> =>
  Promise.all([deleteSoundOf(userId), deleteReplaysOf(userId)]);
