import { appCallbacks } from '#transport/appCallbacks.ts';
import { forgetOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { stopUploadRecoveries } from './uploadRecoveries.ts';

/** Takes from the device what is left there of an account that is gone: nobody will come back for it. */
export async function forgetAccount(userId: number): Promise<void> {
  await stopUploadRecoveries();
  // The account is gone all the same, should this device not let go of them.
  await appCallbacks.deleteRecordingsOf(userId).catch(reportUnexpectedError);
  forgetOwnRecords(userId, 'account');
}
