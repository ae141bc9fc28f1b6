import { storedKeys } from '#base/stored.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { recordedBroadcasts } from '#features/continuity/opening/associations.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { forgetEndedBroadcast, isBroadcastOver } from './broadcasts/forgetEndedBroadcast.ts';
import { finishLeftRecording } from './finishLeftRecording.ts';

/** What this device holds of broadcasts that somebody else has ended since gives them their minutes, and does not go on. */
export async function finishLeftRecordings(userId: number): Promise<void> {
  const isSameSession = sessionGuard();
  const kept = storedKeys(keptRecordingPrefix(userId));
  const recorded = recordedBroadcasts(userId).filter(({ recordingId }) =>
    kept.some((key) => key.endsWith(recordingId)),
  );
  for (const { recordingId, broadcast } of recorded) {
    // The page that records it hears of the end by itself.
    if (await isDeviceRecording(recordingId)) continue;
    // What cannot be asked about now has its turn again.
    const hasEnded = await isBroadcastOver(broadcast).catch(() => false);
    // To anybody else, the service knows nothing of them.
    if (!isSameSession()) return;
    if (hasEnded) await finishLeftRecording(userId, broadcast);
  }
  await forgetEndedBroadcast(userId);
}
