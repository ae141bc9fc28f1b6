import { readRecording } from '#features/continuity/device/readRecordings.ts';
import { statusOf } from '#features/continuity/lostRecording.ts';
import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import { withRecording } from '#features/continuity/takeRecording.ts';
import { finishLostRecording } from '#features/recording/recovery/finishLostRecording.ts';
import { finishInterruptedRecording } from '#features/recording/recovery/resumableRecording.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/** Ends a recording and uploads the rest of it, because the regular recovery doesn't run on conference pages. */
async function finishStopped(userId: number, recordingId: string): Promise<void> {
  const isSameSession = sessionGuard();
  const recording = readRecording(userId, recordingId);
  if (!recording || statusOf(recording) === 'over') return;
  await withRecording(userId, recording, (managed) =>
    finishLostRecording(managed, { userId, isStopped: () => !isSameSession() }),
  );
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
    await finishStopped(userId, recordingId);
  } catch {
    // If another page still has the recording, that page ends it.
  }
}
