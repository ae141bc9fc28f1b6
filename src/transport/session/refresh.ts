import { t } from '#i18n/texts.ts';
import { retry } from '#base/retry.ts';
import { recordFailure } from '#transport/failures/errorInfo.ts';
import { errorBody, errorCode, errorStatus, isRefusedWith } from '#transport/failures/errors.ts';
import { confirmDeletion } from './deletions.ts';
import { sessionGuard } from './generation.ts';
import { windowUser } from './windowSession.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { createHttpClient } from '#transport/http/httpClient.ts';
import { readAnswer } from '#transport/calls/replyChecks.ts';
import { readTokenReply, type TokenSet } from './tokenSet.ts';
import { sessionFlight } from './sessionFlight.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import {
  getRefreshToken,
  windowUserToJoin,
  hasAccessToken,
  readStoredRefreshToken,
  restoreLostSessions,
  storeTokens,
  windowUserId,
} from './tokens.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

const refreshClient = createHttpClient(10_000);

/** Waits before the second and the third attempt. */
const retryDelays = [400, 1200];

/**
 * Whether the service will never take this refresh token again, so that asking once more cannot help. The gateway before it
 * may say so, too, in words of its own.
 */
export const isRefused = (failure: unknown): boolean =>
  (errorStatus(failure) === 401 && errorBody(failure) !== undefined) ||
  isRefusedWith(failure, 403) ||
  ['AUTH_TOKEN_INVALID', 'AUTH_TOKEN_EXPIRED', 'AUTH_TOKEN_REUSE_DETECTED'].includes(
    errorCode(failure),
  );

/** Whether the service has said that there is no such account any more. A session may end for other reasons. */
export const isAccountGone = (failure: unknown): boolean =>
  errorCode(failure) === 'AUTH_ACCOUNT_NOT_FOUND';

/** Tries again when an answer gets lost: the token is spent then, and the service takes it once more only for a while. */
export const exchangeRefreshToken = (refreshToken: string): Promise<TokenSet> =>
  retry(
    async () => {
      const answer = await refreshClient.post('/auth/refresh', { refresh_token: refreshToken });
      return readAnswer(answer, readTokenReply);
    },
    (failure, attempt) => {
      recordFailure(failure);
      return isRefused(failure) ? undefined : retryDelays[attempt];
    },
  );

/**
 * Another window may have replaced the token while this one asked, or have signed in anew. What it has left is then the
 * session to go on with, whatever the answer; and a refusal must not end it along with one that was this window's own.
 */
async function requestTokensWithNewest(refreshToken: string): Promise<TokenSet> {
  let refusal: unknown;
  const tokens = await exchangeRefreshToken(refreshToken).catch((failure: unknown) => {
    if (!isRefused(failure)) throw failure;
    if (windowToken.read() === refreshToken) {
      windowToken.remove();
      // Nobody is to join what has ended.
      windowUser.remove();
    }
    refusal = failure;
  });
  const newest = readStoredRefreshToken();
  if (newest && newest !== refreshToken) return requestTokensWithNewest(newest);
  if (!tokens) throw refusal;
  return tokens;
}

/** What somebody is saying counts more than a session that ends without them: the service is asked again after that. */
function endSession(refusal: unknown): void {
  const isSameSession = sessionGuard();
  const recorded = appCallbacks.untilRecorded();
  const reason = isAccountGone(refusal) ? 'errors.accountDeleted' : 'errors.sessionExpired';
  if (!recorded) return appCallbacks.signOutToLogin(t(reason));
  const askAgain = async () => void (isSameSession() && (await refreshAccessToken()));
  recorded.then(askAgain).catch(() => {});
}

async function renew(): Promise<string> {
  const isSameSession = sessionGuard();
  const requireSameSession = () => {
    if (!isSameSession()) throw new Error(t('errors.sessionChanged'));
  };
  // Every refresh token works once, and all windows share the stored one.
  return withCrossTabLock('refresh', async () => {
    if (windowUserToJoin() !== undefined)
      await (await import('./joinWindowSession.ts')).joinWindowSession();
    if (!hasAccessToken()) await restoreLostSessions();
    requireSameSession();
    const refreshToken = getRefreshToken();
    if (!refreshToken) {
      appCallbacks.signOutToLogin();
      throw new Error(t('errors.sessionExpired'));
    }
    // From now on the window is theirs, whoever signs in beside them.
    windowToken.belongTo(windowUserId() ?? lastingToken.owner());
    const tokens = await requestTokensWithNewest(refreshToken);
    requireSameSession();
    storeTokens(tokens);
    return tokens.access_token;
  });
}

const renewTokens = sessionFlight(renew);

/**
 * Returns a new access token. Callers that ask at the same time share one refresh, but never with callers of an earlier
 * session. A refused refresh signs the user out; any other failure leaves everything as it was.
 */
export const refreshAccessToken = sessionFlight(async (): Promise<string> => {
  const isSameSession = sessionGuard();
  return renewTokens().catch((failure: unknown) => {
    if (!isSameSession()) throw failure;
    if (isAccountGone(failure)) confirmDeletion(windowUserId());
    if (isRefused(failure)) endSession(failure);
    throw failure;
  });
});

/** Whether the service has ended the session. Nobody is signed out for the question. */
export const hasSessionEnded = (): Promise<boolean> => renewTokens().then(() => false, isRefused);
