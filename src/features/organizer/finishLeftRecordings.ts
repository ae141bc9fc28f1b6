import { storedKeys } from '#base/stored.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { recordedBroadcasts } from '#features/continuity/opening/associations.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { readOwnBroadcasts } from './broadcasts/readOwnBroadcasts.ts';
import { finishLeftRecording } from './finishLeftRecording.ts';

/** What this device holds of broadcasts that somebody else has ended since gives them their minutes. */
export async function finishLeftRecordings(userId: number): Promise<void> {
  const isSameSession = sessionGuard();
  const kept = storedKeys(keptRecordingPrefix(userId));
  for (const { recordingId, broadcast: left } of recordedBroadcasts(userId)) {
    if (!kept.some((key) => key.endsWith(recordingId))) continue;
    // The page that records it hears of the end by itself.
    if (await isDeviceRecording(recordingId)) continue;
    const broadcasts = await readOwnBroadcasts(left).catch((failure: unknown) =>
      isNotFoundError(failure) ? [] : undefined,
    );
    // To anybody else, the service knows nothing of them.
    if (!isSameSession()) return;
    // What cannot be asked about now has its turn again.
    if (!broadcasts) continue;
    const isOpen = broadcasts.some(
      ({ broadcast }) => broadcast.broadcast_id === left.broadcast_id && !broadcast.ended_at,
    );
    if (!isOpen) await finishLeftRecording(userId, left);
  }
}
