import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { confirmDeletion, dropDeletion, readDeletions } from '#transport/session/deletions.ts';
import { exchangeRefreshToken, isAccountGone, isRefused } from '#transport/session/refresh.ts';
import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { lastingToken } from '#transport/session/lastingToken.ts';
import { forgetOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { endLeftSession } from './pendingSignOuts.ts';

const isDeleted = (userId: number) => sessionEnd(userId).read() === 'accountDeleted';

/** The owner may have closed the window before the answer. */
async function askWhetherDeleted(userId: number): Promise<void> {
  const token = readDeletions()[userId]?.token;
  // Whoever has used it meanwhile knows.
  if (!token || isDeleted(userId)) return;
  try {
    const tokens = await exchangeRefreshToken(token);
    dropDeletion(userId);
    if (lastingToken.read(userId) === token)
      lastingToken.renew({ token: tokens.refresh_token, userId }, token);
    // All windows wait for this turn to end.
    else void endLeftSession(tokens);
  } catch (failure) {
    if (isAccountGone(failure)) confirmDeletion(userId);
    else if (isRefused(failure)) dropDeletion(userId);
  }
}

async function forgetAccount(userId: number): Promise<void> {
  const { forgetDraftFiles } = await import('#transport/session/draftFiles.ts');
  await Promise.all([appCallbacks.deleteRecordingsOf(userId), forgetDraftFiles(userId)]);
  forgetOwnRecords(userId, 'account');
  dropDeletion(userId);
}

/** A window that still has the session learns by itself what has become of the account. */
async function isLeft(userId: number): Promise<boolean> {
  const { findWindowSession } = await import('#transport/session/joinWindowSession.ts');
  return !(await findWindowSession(userId));
}

async function seeToDeletion(userId: number): Promise<void> {
  if (!isDeleted(userId) && (await isLeft(userId)))
    await withCrossTabLock('refresh', () => askWhetherDeleted(userId));
  if (isDeleted(userId)) await forgetAccount(userId);
}

/** Takes from the device what is left there of accounts that are gone: nobody will come back for it. */
export async function forgetDeletedAccounts(): Promise<void> {
  for (const userId of Object.keys(readDeletions()).map(Number))
    await seeToDeletion(userId).catch(reportUnexpectedError);
}
