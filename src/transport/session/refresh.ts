import { retry } from '#base/retry.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { firstTexts } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { readResponse } from '#transport/calls/replyChecks.ts';
import { recordFailure } from '#transport/failures/errorInfo.ts';
import { errorBody, errorCode, errorStatus, isRefusedWith } from '#transport/failures/errors.ts';
import { createHttpClient } from '#transport/http/httpClient.ts';
import { sessionGuard } from './generation.ts';
import { leaveSession } from './leaveSession.ts';
import { joinOtherWindows, lastingToken, windowToken } from './refreshTokens.ts';
import { sessionFlight } from './sessionFlight.ts';
import {
  accessTokenUserId,
  forgetTokens,
  getRefreshToken,
  hasAccessToken,
  readStoredRefreshToken,
  storeTokens,
} from './tokens.ts';
import { readTokenReply, type TokenSet } from './tokenSet.ts';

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
      const response = await refreshClient.post('/auth/refresh', {
        refresh_token: readToken(),
      });
      return readResponse(response, readTokenReply);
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
    // Remove the token from the other windows, too. Otherwise the sign-in page would get it from them again.
    if (windowToken.read() === sentToken) windowToken.renew(undefined);
    refusal = failure;
  });
  const newestToken = readNewestToken();
  if (newestToken !== sentToken) return requestTokensWithNewest(newestToken);
  if (!tokens) throw refusal;
  return tokens;
}

/**
 * Calls `end`, which ends the session of this page. If a recording is running, waits until it has ended, and then
 * tries the refresh again.
 */
function endAfterRecording(end: () => void): void {
  const isSameSession = sessionGuard();
  const recordingEnd = appCallbacks.untilRecordingEnds();
  if (!recordingEnd) return end();
  const refreshAgain = async () => void (isSameSession() && (await refreshAccessToken()));
  recordingEnd.then(refreshAgain).catch(() => {});
}

/** Whether the tokens belong to another user than this page. A page that is still starting has no user yet. */
function areOfOtherUser(tokens: TokenSet): boolean {
  const userId = accessTokenUserId();
  return userId !== undefined && accessTokenUserId(tokens.access_token) !== userId;
}

/** Reloads the page for the other user who has signed in on this device. */
function changeUser(tokens: TokenSet): void {
  // Their old token has been used, so store the new one now, even if this page is still recording.
  lastingToken.write(tokens.refresh_token);
  endAfterRecording(() => {
    forgetTokens();
    leaveSession({});
  });
}

async function renew(): Promise<string> {
  const isSameSession = sessionGuard();
  const requireSameSession = () => {
    if (!isSameSession()) throw new Error(t('errors.sessionChanged'));
  };
  // Each refresh token works only once, and all windows share the stored one. So only one window at a time may refresh.
  return withCrossTabLock('refresh', async () => {
    // The browser may have unloaded this tab while other windows renewed the token.
    if (!hasAccessToken() && windowToken.read()) await joinOtherWindows();
    requireSameSession();
    const refreshToken = getRefreshToken();
    if (!refreshToken) {
      appCallbacks.signOutToLogin();
      throw new Error(t('errors.sessionExpired'));
    }
    const wasStored = readStoredRefreshToken() !== undefined;
    const tokens = await requestTokensWithNewest(refreshToken);
    requireSameSession();
    const hasSignedOutElsewhere = wasStored && readStoredRefreshToken() === undefined;
    if (hasSignedOutElsewhere) throw new Error(t('errors.sessionChanged'));
    if (areOfOtherUser(tokens)) {
      changeUser(tokens);
      throw new Error(t('errors.sessionChanged'));
    }
    storeTokens(tokens);
    return tokens.access_token;
  });
}

/** Returns a new access token. If the service refuses the refresh token, the user is signed out. */
export const refreshAccessToken = sessionFlight(async (): Promise<string> => {
  const isSameSession = sessionGuard();
  return renew().catch(async (failure: unknown) => {
    // On a slow network, the service may respond before the texts have loaded.
    await firstTexts.catch(() => {});
    if (isSameSession() && isRefused(failure))
      endAfterRecording(() => appCallbacks.signOutToLogin(t('errors.sessionExpired')));
    throw failure;
  });
});
