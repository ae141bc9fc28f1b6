import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import { finishInterruptedRecording } from '#features/recording/recovery/resumableRecording.ts';
import { settleRecording } from '#features/recording/recovery/settleRecording.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { takeControl } from '#features/continuity/device/audioPages.ts';
import { retainedRecordings } from '#features/continuity/device/retained.ts';
import { statusOf } from '#features/continuity/lostRecording.ts';

/** Ends a recording and uploads the rest of it, because the regular recovery doesn't run on conference pages. */
async function settle(userId: number, recordingId: string): Promise<void> {
  const isSameSession = sessionGuard();
  const recordings = retainedRecordings(userId, { withEnded: true });
  try {
    const managed = recordings.find(({ id }) => id === recordingId);
    const isToEnd = managed && ['toEnd', 'stopping'].includes(statusOf(managed.kept));
    if (isToEnd && (await takeControl(managed)))
      await settleRecording(managed, { userId, isStopped: () => !isSameSession() });
  } finally {
    for (const managed of recordings) managed.dispose();
  }
}

/**
 * Ends the recording of a broadcast whose page was closed, so that the service can write the minutes of the session.
 */
export async function finishLeftRecording(
  userId: number,
  broadcast: Parameters<typeof associatedRecordingId>[1],
): Promise<void> {
  const recordingId = associatedRecordingId(userId, broadcast);
  if (!recordingId) return;
  try {
    await finishInterruptedRecording(userId, recordingId);
    await settle(userId, recordingId);
  } catch {
    // If another page still has the recording, that page ends it.
  }
}
