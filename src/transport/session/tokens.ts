import { isId } from '#base/isId.ts';
import { windowUser } from './windowSession.ts';
import { sessionEnd } from './sessionEnd.ts';
import { clearImpersonation } from './impersonation.ts';
import type { TokenSet } from './tokenSet.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

let currentTokens: TokenSet | undefined;
let receivedAt = 0;
/** Whether the user stays signed in when the window is closed. */
let outlastsWindow = true;

/**
 * Stores new tokens. After a sign-in, `rememberDevice` says whether the user stays signed in when the window is closed.
 * Omit `rememberDevice` after a refresh.
 */
export function storeTokens(tokens: TokenSet, rememberDevice?: boolean): void {
  const formerToken = readStoredRefreshToken();
  const userId = accessTokenUserId(tokens.access_token);
  const session = { token: tokens.refresh_token, userId };
  outlastsWindow = rememberDevice ?? outlastsWindow;
  currentTokens = tokens;
  receivedAt = Date.now();
  if (userId !== undefined) sessionEnd(userId).remove();
  if (!outlastsWindow) {
    windowToken.write(session);
    // The user no longer wants to stay signed in, so remove their token from the device. Other users keep theirs.
    if (rememberDevice === false && userId !== undefined) lastingToken.remove(userId);
    return;
  }
  windowToken.remove();
  windowToken.belongTo(userId);
  if (rememberDevice) lastingToken.begin(session);
  else lastingToken.renew(session, formerToken);
  // If local storage is full, the window's own storage may still have room for the token.
  if (!lastingToken.read(userId)) windowToken.write(session);
}

/**
 * Removes the tokens from this window's memory, and ends an impersonation. The stored token stays, because other
 * windows may use it.
 */
export function forgetTokens(): void {
  clearImpersonation();
  currentTokens = undefined;
  outlastsWindow = true;
}

/**
 * Removes the tokens from memory and from storage. The window doesn't switch to another user who is signed in on the
 * device.
 */
export function clearTokens(): void {
  lastingToken.remove(windowUserId());
  windowToken.remove();
  if (!lastingToken.read()) windowToken.belongTo(undefined);
  forgetTokens();
}

export const getAccessToken = (): string | undefined => currentTokens?.access_token;

export const hasAccessToken = (): boolean => currentTokens !== undefined;

/** Whether the session ends when its window is closed. */
export const endsWithWindow = (): boolean => hasAccessToken() && windowToken.read() !== undefined;

/** Returns the user who is signed in in this window, or was signed in last. */
export const windowUserId = (): number | undefined => accessTokenUserId() ?? windowToken.owner();

/**
 * Returns the window's own refresh token, or otherwise the token that its user has on the device. Never returns a token
 * of another user.
 */
export function readStoredRefreshToken(): string | undefined {
  const own = windowToken.read();
  const token = own ?? lastingToken.read(windowUserId());
  // Remember where the token is stored, so that `storeTokens` stores the next one in the same place.
  if (token) outlastsWindow = !own;
  return token;
}

export const getRefreshToken = (): string | undefined =>
  readStoredRefreshToken() ?? currentTokens?.refresh_token;

/**
 * Returns the user whose session this window should request from other open windows at its start. Undefined if this
 * window belongs to another user.
 */
export function windowUserToJoin(): number | undefined {
  const storedUserId = Number(windowUser.read()) || undefined;
  const owner = windowToken.read() ? storedUserId : undefined;
  return !hasAccessToken() && windowToken.owner() === owner ? storedUserId : undefined;
}

/** Whether this page can continue an earlier session without a sign-in. */
export const hasRestorableSession = (): boolean =>
  !hasAccessToken() && (readStoredRefreshToken() ?? windowUserToJoin()) !== undefined;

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
