import { deleteReplaysOf } from '#features/organizer/replayUpload/stagedReplays.ts';
import { deleteRecordingsOf as deleteSoundOf } from '#features/upload/recovery/deleteRecordings.ts';

/** Takes the sound and the videos of a user off the device. */
export const deleteRecordingsOf = (userId: number): Promise<unknown> =>
  Promise.all([deleteSoundOf(userId), deleteReplaysOf(userId)]);
