import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { confirmDeletion, dropDeletion, readDeletions } from '#transport/session/deletions.ts';
import { exchangeRefreshToken, isRefused } from '#transport/session/refresh.ts';
import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { lastingToken } from '#transport/session/lastingToken.ts';
import { windowToken } from '#transport/session/windowToken.ts';
import { forgetOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

const isDeleted = (userId: number) => sessionEnd(userId).read() === 'accountDeleted';

/** The owner may have closed the window before the answer. The service takes no token of an account that is gone. */
async function askWhetherDeleted(userId: number): Promise<void> {
  const token = readDeletions()[userId]?.token;
  // Whoever has used it meanwhile knows.
  if (!token || isDeleted(userId)) return;
  try {
    const { refresh_token: next } = await exchangeRefreshToken(token);
    if (lastingToken.read(userId) === token) lastingToken.renew({ token: next, userId }, token);
    else windowToken.tellOthers(token, next);
    dropDeletion(userId);
  } catch (failure) {
    if (isRefused(failure)) confirmDeletion(userId);
  }
}

async function forgetAccount(userId: number): Promise<void> {
  const { forgetDraftFiles } = await import('#transport/session/draftFiles.ts');
  await Promise.all([appCallbacks.deleteRecordingsOf(userId), forgetDraftFiles(userId)]);
  forgetOwnRecords(userId, 'account');
  dropDeletion(userId);
}

/** Takes from the device what is left there of accounts that are gone: nobody will come back for it. */
export async function forgetDeletedAccounts(): Promise<void> {
  for (const userId of Object.keys(readDeletions()).map(Number)) {
    if (!isDeleted(userId)) await withCrossTabLock('refresh', () => askWhetherDeleted(userId));
    if (isDeleted(userId)) await forgetAccount(userId).catch(reportUnexpectedError);
  }
}
