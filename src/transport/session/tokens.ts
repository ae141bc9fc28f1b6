import { isId } from '#base/isId.ts';
import { dropDeletion } from './deletions.ts';
import { windowUser } from './windowSession.ts';
import { sessionEnd } from './sessionEnd.ts';
import { clearImpersonation } from './storedImpersonation.ts';
import type { TokenSet } from './tokenSet.ts';
import { restoreLostTexts } from './lastingText.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

let current: TokenSet | undefined;
let receivedAt = 0;
/** Whether the refresh token outlives the browser window. */
let remember = true;

/**
 * Keeps the access token in memory only. `rememberDevice` is for a user who has just signed in: whether they stay signed
 * in when the window is closed. Renewed tokens take the place of those before.
 */
export function storeTokens(tokens: TokenSet, rememberDevice?: boolean): void {
  const spent = readStoredRefreshToken();
  const userId = accessTokenUserId(tokens.access_token);
  const session = { token: tokens.refresh_token, userId };
  remember = rememberDevice ?? remember;
  current = tokens;
  receivedAt = Date.now();
  if (userId !== undefined) {
    sessionEnd(userId).remove();
    dropDeletion(userId);
  }
  if (!remember) {
    windowToken.write(session);
    // Who no longer wants to stay signed in leaves nobody else's session.
    if (rememberDevice === false && userId !== undefined) lastingToken.remove(userId);
    return;
  }
  windowToken.remove();
  windowToken.belongTo(userId);
  if (rememberDevice) lastingToken.begin(session);
  else lastingToken.renew(session, spent);
  // A full device has no room for it, but its window may.
  if (!lastingToken.read(userId)) windowToken.write(session);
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

/**
 * Also forgets the refresh token. Beside somebody else who is signed in, the window still belongs to its user: it must
 * not go over to the other one without a word.
 */
export function clearTokens(): void {
  lastingToken.remove(windowUserId());
  windowToken.remove();
  if (!lastingToken.read()) windowToken.belongTo(undefined);
  forgetTokens();
}

export const getAccessToken = (): string | undefined => current?.access_token;

export const hasAccessToken = (): boolean => current !== undefined;

/** Whether the session ends with its window. */
export const endsWithWindow = (): boolean => hasAccessToken() && windowToken.read() !== undefined;

/** Who is signed in in this window, or was so last. */
export const windowUserId = (): number | undefined => accessTokenUserId() ?? windowToken.owner();

/**
 * Where the token is found decides where its successors are kept. The window's own comes first, and nobody gets another
 * user's.
 */
export function readStoredRefreshToken(): string | undefined {
  const own = windowToken.read();
  const token = own ?? lastingToken.read(windowUserId());
  if (token) remember = !own;
  return token;
}

/** Brings back what a browser that was killed has lost of the sessions. Its windows no longer know who was there last. */
export async function restoreLostSessions(): Promise<void> {
  if ((await restoreLostTexts()) && !readStoredRefreshToken()) windowToken.belongTo(undefined);
}

export const getRefreshToken = (): string | undefined =>
  readStoredRefreshToken() ?? current?.refresh_token;

/**
 * The guest whose open windows this one asks for their session when it starts: it is nobody's yet, or it is theirs, and they
 * may have renewed the token that it has.
 */
export function windowUserToJoin(): number | undefined {
  const noted = Number(windowUser.read()) || undefined;
  const owner = windowToken.read() ? noted : undefined;
  return !hasAccessToken() && windowToken.owner() === owner ? noted : undefined;
}

/** Whether this page can take up an earlier session without asking the user. */
export const hasRestorableSession = (): boolean =>
  !hasAccessToken() && (readStoredRefreshToken() ?? windowUserToJoin()) !== undefined;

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
