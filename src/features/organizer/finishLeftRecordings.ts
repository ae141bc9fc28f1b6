import { storedKeys } from '#base/stored.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { recordedBroadcasts } from '#features/continuity/opening/associations.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { forgetEndedBroadcast, isBroadcastOver } from './broadcasts/forgetEndedBroadcast.ts';
import { finishLeftRecording } from './finishLeftRecording.ts';

/**
 * Finishes the interrupted recordings of this device whose broadcasts have ended, so that the service can write the
 * minutes of their sessions.
 */
export async function finishLeftRecordings(userId: number): Promise<void> {
  const isSameSession = sessionGuard();
  const kept = storedKeys(keptRecordingPrefix(userId));
  const recorded = recordedBroadcasts(userId).filter(({ recordingId }) =>
    kept.some((key) => key.endsWith(recordingId)),
  );
  for (const { recordingId, broadcast } of recorded) {
    // A page that is still recording notices the end of its broadcast itself.
    if (await isDeviceRecording(recordingId)) continue;
    // If this request fails, the recording is checked again next time.
    const hasEnded = await isBroadcastOver(broadcast).catch(() => false);
    // After the user has signed out, requests for these broadcasts would be refused.
    if (!isSameSession()) return;
    if (hasEnded) await finishLeftRecording(userId, broadcast);
  }
  await forgetEndedBroadcast(userId);
}
