import { storedRecordings } from './device/readRecordings.ts';
import { withRecording } from './takeRecording.ts';

/** Deletes the stored recordings of a moment, except those that another page has. */
export async function deleteStoredRecordings(momentId: number, userId: number): Promise<void> {
  for (const recording of storedRecordings(userId))
    if (recording.momentId === momentId)
      await withRecording(userId, recording, (managed) => managed.discardIfPossible());
}
