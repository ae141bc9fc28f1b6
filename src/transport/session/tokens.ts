import { isId } from '#base/isId.ts';
import { clearImpersonation } from './impersonation.ts';
import type { TokenSet } from './tokenSet.ts';
import { lastingToken, windowToken } from './storedTokens.ts';

let current: TokenSet | undefined;
let receivedAt = 0;
/** Whether the refresh token outlives the browser window. */
let remember = true;

function writeRefreshToken(token: string): void {
  const place = remember ? lastingToken : windowToken;
  place.write(token);
  // On a full device the old token stays, and to send that once more would end the session.
  if (place.read() !== token) place.remove();
}

/** Keeps the access token in memory only. Without `rememberDevice` the refresh token stays where it was kept before. */
export function storeTokens(tokens: TokenSet, rememberDevice?: boolean): void {
  remember = rememberDevice ?? remember;
  current = tokens;
  receivedAt = Date.now();
  writeRefreshToken(tokens.refresh_token);
  if (remember) windowToken.remove();
  // Only a sign-in takes the place of the session that all windows share. One that is renewed may not even be of its user.
  else if (rememberDevice === false) lastingToken.remove();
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

export function clearTokens(): void {
  forgetTokens();
  lastingToken.remove();
  windowToken.remove();
}

export const getAccessToken = (): string | undefined => current?.access_token;

export const hasAccessToken = (): boolean => current !== undefined;

/** Where the token is found decides where its successors are kept. A session under way looks in its own place first. */
export function readStoredRefreshToken(): string | undefined {
  const places = current && !remember ? [windowToken, lastingToken] : [lastingToken, windowToken];
  const place = places.find(({ read }) => read());
  if (place) remember = place === lastingToken;
  return place?.read();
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
