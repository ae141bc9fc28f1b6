import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { confirmDeletion, dropDeletion, readDeletions } from '#transport/session/deletions.ts';
import { exchangeRefreshToken, isAccountGone, isRefused } from '#transport/session/refresh.ts';
import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { lastingToken } from '#transport/session/lastingToken.ts';
import { forgetOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { endUnusedSession } from './pendingSignOuts.ts';

const isDeleted = (userId: number) => sessionEnd(userId).read() === 'accountDeleted';

/**
 * Asks the service whether the account still exists. The window that requested the deletion may have been closed before
 * the response.
 */
async function checkDeletion(userId: number): Promise<void> {
  const token = readDeletions()[userId]?.token;
  // Another window may have checked the account while this window waited for the lock.
  if (!token || isDeleted(userId)) return;
  try {
    const tokens = await exchangeRefreshToken(() => token);
    dropDeletion(userId);
    if (lastingToken.read(userId) === token)
      lastingToken.renew({ token: tokens.refresh_token, userId }, token);
    // Don't wait for this request, because other windows wait for the lock that this function holds.
    else void endUnusedSession(tokens);
  } catch (failure) {
    if (isAccountGone(failure)) confirmDeletion(userId);
    else if (isRefused(failure)) dropDeletion(userId);
  }
}

async function forgetAccount(userId: number): Promise<void> {
  await appCallbacks.deleteRecordingsOf(userId);
  forgetOwnRecords(userId, 'account');
  dropDeletion(userId);
}

/** Whether no open window uses the user's session. */
async function isUnused(userId: number): Promise<boolean> {
  const { findWindowSession } = await import('#transport/session/joinWindowSession.ts');
  return !(await findWindowSession(userId));
}

async function finishDeletion(userId: number): Promise<void> {
  if (!isDeleted(userId) && (await isUnused(userId)))
    await withCrossTabLock('refresh', () => checkDeletion(userId));
  if (isDeleted(userId)) await forgetAccount(userId);
}

/** Deletes what this device still stores for deleted accounts. */
export async function forgetDeletedAccounts(): Promise<void> {
  for (const userId of Object.keys(readDeletions()).map(Number))
    await finishDeletion(userId).catch(reportUnexpectedError);
}
