/*
 * Starts and stops the upload recoveries, whose code is loaded on demand. A start loads it and is
 * retried after a failure, while a stop uses only what an earlier load left in `loaded`.
 */
import { retry } from '#base/retry.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';
import { appCallbacks, type RecordingRecoveries } from '#transport/appCallbacks.ts';
import { sessionGuard } from '#transport/session/generation.ts';

let loaded: RecordingRecoveries | undefined;

const load = async (): Promise<RecordingRecoveries> =>
  (loaded = await appCallbacks.loadRecordingRecoveries());

const fetchAgainMs = 30_000;

/** Resumes the uploads that earlier sessions of the user left unfinished. */
export function startUploadRecoveries(userId: number): void {
  const isSameSession = sessionGuard();
  const recover = async () => {
    const recoveries = await load();
    // Loading can outlast the session, and activating then would resume uploads for a user who has
    // left.
    if (!isSameSession()) return;
    await recoveries.activateRecordingUploadRecoveries(userId);
    if (isSameSession() && getMobilePlugin('NativeRecorder', ['listSessions']))
      await appCallbacks.recoverNativeRecordings(userId);
  };
  void retry(recover, () => fetchAgainMs);
}

export const stopUploadRecoveries = async (): Promise<void> =>
  loaded?.deactivateRecordingUploadRecoveries().catch(() => {});
