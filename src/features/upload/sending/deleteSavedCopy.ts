import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { recordingOfLiveAudio } from '../copies/consent.ts';
import type { Copy } from '../copies/copy.ts';
import { deleteLocalRecording } from './discard.ts';

/** Marks the live audio on this device as recovered, because the moment now has the same sound. */
function markLiveSoundRecovered(copy: Copy): void {
  const { ownerId, attachedMomentId, target, orphanedRecordingId, coversArchivedPcm } = copy;
  if (attachedMomentId === undefined) return;
  const recordingId = recordingOfLiveAudio(target?.fallback?.idempotencyKey);
  if (recordingId) markPcmRecovered(ownerId, recordingId, true);
  if (orphanedRecordingId && coversArchivedPcm) markPcmRecovered(ownerId, orphanedRecordingId);
}

/** Deletes a recording after its moment has received the sound. Throws if the device can't delete it yet. */
export async function deleteSavedCopy(copy: Copy): Promise<void> {
  markLiveSoundRecovered(copy);
  await deleteLocalRecording(copy.localId);
}
