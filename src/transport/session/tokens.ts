import { isId } from '#base/isId.ts';
import { clearImpersonation } from './storedImpersonation.ts';
import type { TokenSet } from './tokenSet.ts';
import { lastingToken, windowToken } from './storedTokens.ts';

let current: TokenSet | undefined;
let receivedAt = 0;
/** Whether the refresh token outlives the browser window. */
let remember = true;

/**
 * Keeps the access token in memory only. Without `rememberDevice` the refresh token stays where it was kept before, unless
 * somebody else has signed in there since: then the session goes on in this window alone.
 */
export function storeTokens(tokens: TokenSet, rememberDevice?: boolean): void {
  const token = tokens.refresh_token;
  const userId = accessTokenUserId(tokens.access_token);
  const owner = lastingToken.owner();
  remember = rememberDevice ?? (remember && (owner ?? userId) === userId);
  current = tokens;
  receivedAt = Date.now();
  const place = remember ? lastingToken : windowToken;
  place.write({ token, userId });
  // On a full device the old token stays, and to send that once more would end the session.
  if (place.read() !== token) place.remove();
  if (remember) windowToken.release();
  // Who no longer wants to stay signed in leaves nobody else's session.
  else if (rememberDevice === false && owner === userId) lastingToken.remove();
}

/**
 * Ends the session in this window only, since what is stored may belong to another one. Also ends an impersonation: it
 * must not outlast the administrator who began it.
 */
export function forgetTokens(): void {
  clearImpersonation();
  current = undefined;
  remember = true;
}

/** Also forgets the refresh token, but none of another user. */
export function clearTokens(): void {
  if (isSessionShared()) lastingToken.remove();
  windowToken.remove();
  forgetTokens();
}

export const getAccessToken = (): string | undefined => current?.access_token;

export const hasAccessToken = (): boolean => current !== undefined;

/** Whether the session that windows share belongs to somebody else than the user of this one. */
function isLastingOthers(): boolean {
  const userId = accessTokenUserId() ?? windowToken.owner();
  if (userId === undefined || !lastingToken.read()) return false;
  return lastingToken.owner() !== userId;
}

/**
 * Where the token is found decides where its successors are kept. The window's own comes first, and nobody gets another
 * user's.
 */
export function readStoredRefreshToken(): string | undefined {
  const own = windowToken.read();
  const token = own ?? (isLastingOthers() ? undefined : lastingToken.read());
  if (token) remember = !own;
  return token;
}

/** Whether the other windows have the same session. */
export function isSessionShared(): boolean {
  readStoredRefreshToken();
  return remember && !isLastingOthers();
}

export const getRefreshToken = (): string | undefined =>
  readStoredRefreshToken() ?? current?.refresh_token;

/** Whether this page can take up an earlier session without asking the user. */
export const hasRestorableSession = (): boolean =>
  !hasAccessToken() && readStoredRefreshToken() !== undefined;

/** When the clock has been set back since, nobody knows how old the token is: then it does. */
export function accessTokenExpiresWithin(milliseconds = 30_000): boolean {
  const age = Date.now() - receivedAt;
  return !current || age < 0 || age + milliseconds >= current.expires_in * 1000;
}

/** The account that an access token stands for; nothing for a token that does not say so. */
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
