import { momentsApi } from '#records/moments/api.ts';
import { managedRecordingApi } from '#features/realtime/managed/api.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { completeRecordingUploadRecovery } from '../recovery/complete.ts';
import { loadRecordingUploadRecoverySource } from '../recovery/source.ts';
import { discardSegmentedRecording } from './discard.ts';
import type { SegmentedRecordingManifest } from './records.ts';

/** Nobody goes on with a recording after so long. */
const patienceMs = 24 * 60 * 60_000;

/**
 * What a page that was closed in the middle has kept is needed unless the live sound was heard whole. As long as the
 * recording can still go on, that is open.
 */
type Worth = 'NEEDED' | 'OPEN' | 'HEARD';

async function worthOf({
  recordingId,
  updatedAt,
  lacksLiveSound,
}: SegmentedRecordingManifest): Promise<Worth> {
  const { snapshot, momentId } = await managedRecordingApi.getRealtimeRecording(recordingId!);
  const { state, watermarks, captureBoundary } = snapshot!;
  if (state === RecordingState.CANCELLED || !watermarks?.durableAudio?.mediaEndMs) return 'NEEDED';
  if (state !== RecordingState.STOPPED)
    return Date.now() - updatedAt < patienceMs ? 'OPEN' : 'NEEDED';
  const hasGaps = lacksLiveSound || watermarks.fullRecordingRecoveryRequired;
  if (hasGaps || !captureBoundary || !momentId) return 'NEEDED';
  // Only what the user can play counts.
  const { recording } = await momentsApi.getMoment(Number(momentId), ['recording_url']);
  const isWhole = (recording?.asset.duration_sec ?? 0) * 1000 >= Number(captureBoundary.mediaEndMs);
  return isWhole ? 'HEARD' : 'NEEDED';
}

/** Whether the pieces of a recording concern nobody now. Those that nobody will ever need are deleted. */
export async function isSettledWithoutPieces(
  manifest: SegmentedRecordingManifest,
): Promise<boolean> {
  const { localId, recordingId, capturedSizeBytes, localBackupRecoveryId: copyId } = manifest;
  if (!recordingId || capturedSizeBytes !== undefined) return false;
  const copy = copyId && (await loadRecordingUploadRecoverySource(copyId));
  // The user has agreed to save it.
  if (copy && !copy.requiresNewMomentConfirmation) return false;
  // Without an answer the pieces may be all that there is.
  const worth = await worthOf(manifest).catch(() => 'NEEDED');
  if (worth === 'HEARD') {
    await discardSegmentedRecording(localId);
    if (copyId) await completeRecordingUploadRecovery(copyId);
  }
  return worth !== 'NEEDED';
}
