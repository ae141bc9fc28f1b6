import { t } from '#i18n/texts.ts';
import { retry } from '#base/retry.ts';
import { recordFailure } from '#transport/failures/errorInfo.ts';
import { errorBody, errorCode, errorStatus, isRefusedWith } from '#transport/failures/errors.ts';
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
  readStoredRefreshToken,
  storeTokens,
  windowUserId,
} from './tokens.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

const refreshClient = createHttpClient(10_000);

/** The delays before the second and the third attempt. */
const retryDelaysMs = [400, 1200];

/**
 * Whether the service will never accept this refresh token again. The refusal may also come from the service's gateway,
 * whose errors have other fields.
 */
const isRefused = (failure: unknown): boolean =>
  (errorStatus(failure) === 401 && errorBody(failure) !== undefined) ||
  isRefusedWith(failure, 403) ||
  ['AUTH_TOKEN_INVALID', 'AUTH_TOKEN_EXPIRED', 'AUTH_TOKEN_REUSE_DETECTED'].includes(
    errorCode(failure),
  );

/**
 * Exchanges a refresh token for new tokens. If the response is lost, the request is repeated, because the service
 * accepts a used token again for a short time. Each attempt calls `readToken`.
 */
const exchangeRefreshToken = (readToken: () => string): Promise<TokenSet> =>
  retry(
    async () => {
      const answer = await refreshClient.post('/auth/refresh', {
        refresh_token: readToken(),
      });
      return readAnswer(answer, readTokenReply);
    },
    (failure, attempt) => {
      recordFailure(failure);
      return isRefused(failure) ? undefined : retryDelaysMs[attempt];
    },
  );

/**
 * Exchanges the refresh token for new tokens. If another window has stored a newer refresh token in the meantime,
 * exchanges the newer token, too.
 */
async function requestTokensWithNewest(refreshToken: string): Promise<TokenSet> {
  const isSameSession = sessionGuard();
  let sentToken = refreshToken;
  const readNewestToken = () => (isSameSession() && readStoredRefreshToken()) || sentToken;
  let refusal: unknown;
  const tokens = await exchangeRefreshToken(() => {
    sentToken = readNewestToken();
    return sentToken;
  }).catch((failure: unknown) => {
    if (!isRefused(failure)) throw failure;
    if (windowToken.read() === sentToken) {
      windowToken.remove();
      // New windows must not join the ended session.
      windowUser.remove();
    }
    refusal = failure;
  });
  const newestToken = readNewestToken();
  if (newestToken !== sentToken) return requestTokensWithNewest(newestToken);
  if (!tokens) throw refusal;
  return tokens;
}

/**
 * Signs the user out after the service has refused the refresh token. If a recording is running, waits until it has
 * ended, and then tries the refresh again.
 */
function endSession(): void {
  const isSameSession = sessionGuard();
  const recordingEnd = appCallbacks.untilRecordingEnds();
  if (!recordingEnd) return appCallbacks.signOutToLogin(t('errors.sessionExpired'));
  const refreshAgain = async () => void (isSameSession() && (await refreshAccessToken()));
  recordingEnd.then(refreshAgain).catch(() => {});
}

async function renew(): Promise<string> {
  const isSameSession = sessionGuard();
  const requireSameSession = () => {
    if (!isSameSession()) throw new Error(t('errors.sessionChanged'));
  };
  // Each refresh token works only once, and all windows share the stored one. So only one window at a time may refresh.
  return withCrossTabLock('refresh', async () => {
    if (windowUserToJoin() !== undefined)
      await (await import('./joinWindowSession.ts')).joinWindowSession();
    requireSameSession();
    const refreshToken = getRefreshToken();
    if (!refreshToken) {
      appCallbacks.signOutToLogin();
      throw new Error(t('errors.sessionExpired'));
    }
    // From now on, the window belongs to this user, even if another user signs in on the device.
    windowToken.belongTo(windowUserId() ?? lastingToken.owner());
    const tokens = await requestTokensWithNewest(refreshToken);
    requireSameSession();
    storeTokens(tokens);
    return tokens.access_token;
  });
}

/** Returns a new access token. If the service refuses the refresh token, the user is signed out. */
export const refreshAccessToken = sessionFlight(async (): Promise<string> => {
  const isSameSession = sessionGuard();
  return renew().catch((failure: unknown) => {
    if (isSameSession() && isRefused(failure)) endSession();
    throw failure;
  });
});
