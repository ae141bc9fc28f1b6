import { isId } from '#base/isId.ts';
import { clearImpersonation } from './impersonation.ts';
import { lastingToken, windowToken, windowUser } from './refreshTokens.ts';
import { sessionEnd } from './sessionEnd.ts';
import type { TokenSet } from './tokenSet.ts';

let currentTokens: TokenSet | undefined;
let receivedAt = 0;

/**
 * Stores new tokens. After a sign-in, `rememberDevice` says whether the user stays signed in when the window is closed.
 * Omit `rememberDevice` after a refresh.
 */
export function storeTokens(tokens: TokenSet, rememberDevice?: boolean): void {
  currentTokens = tokens;
  receivedAt = Date.now();
  const userId = accessTokenUserId();
  if (userId !== undefined) {
    sessionEnd(userId).remove();
    windowUser.write(String(userId));
  }
  const { refresh_token: token } = tokens;
  if (rememberDevice === undefined && windowToken.read()) return windowToken.renew(token);
  if (rememberDevice === false) {
    windowToken.write(token);
    return lastingToken.remove();
  }
  lastingToken.write(token);
  windowToken.remove();
  // If local storage is full, the window's own storage may still have room for the token.
  if (!lastingToken.read()) windowToken.write(token);
}

/**
 * Removes the tokens from this window's memory, and ends an impersonation. The stored token stays, because other
 * windows may use it.
 */
export function forgetTokens(): void {
  clearImpersonation();
  currentTokens = undefined;
}

/** Removes the tokens from memory and from storage. */
export function clearTokens(): void {
  lastingToken.remove();
  windowToken.remove();
  forgetTokens();
}

export const getAccessToken = (): string | undefined => currentTokens?.access_token;

export const hasAccessToken = (): boolean => currentTokens !== undefined;

/** Whether the session ends when its window is closed. */
export const endsWithWindow = (): boolean => hasAccessToken() && windowToken.read() !== undefined;

/** Returns the refresh token of this window, or otherwise the one that all windows share. */
export const readStoredRefreshToken = (): string | undefined =>
  windowToken.read() ?? lastingToken.read();

export const getRefreshToken = (): string | undefined =>
  readStoredRefreshToken() ?? currentTokens?.refresh_token;

/** Whether this page can continue an earlier session without a sign-in. */
export const hasRestorableSession = (): boolean =>
  !hasAccessToken() && readStoredRefreshToken() !== undefined;

/**
 * Whether the access token is about to expire. Also true if the clock was set back, because the token's age is unknown
 * then.
 */
export function accessTokenExpiresWithin(milliseconds = 30_000): boolean {
  const age = Date.now() - receivedAt;
  return !currentTokens || age < 0 || age + milliseconds >= currentTokens.expires_in * 1000;
}

/** Returns the user id in an access token, or undefined if there is none. */
export function accessTokenUserId(token = getAccessToken()): number | undefined {
  if (!token) return undefined;
  try {
    const payload = token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    const id = Number(JSON.parse(atob(payload)).uid);
    return isId(id) ? id : undefined;
  } catch {
    return undefined;
  }
}
