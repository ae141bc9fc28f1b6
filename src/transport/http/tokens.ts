import { storedText } from '../storage/stored.ts';
import { clearImpersonation } from './impersonation.ts';
import type { TokenSet } from './tokenSet.ts';

const lastingToken = storedText('vorlane.refresh_token');
const passingToken = storedText('vorlane.refresh_token', () => window.sessionStorage);

let current: TokenSet | undefined;
let expiresAt = 0;
/** Whether the refresh token outlives the browser window. */
let remember = true;

function writeRefreshToken(token: string): void {
  const [place, other] = remember ? [lastingToken, passingToken] : [passingToken, lastingToken];
  place.write(token);
  other.remove();
}

/** Keeps the access token in memory only. Without `rememberDevice` the refresh token stays where it was kept before. */
export function storeTokens(tokens: TokenSet, rememberDevice = remember): void {
  remember = rememberDevice;
  current = tokens;
  expiresAt = Date.now() + Math.max(0, tokens.expires_in * 1000);
  writeRefreshToken(tokens.refresh_token);
}

/** Also ends an impersonation: it must not outlast the administrator who began it. */
export function clearTokens(): void {
  clearImpersonation();
  current = undefined;
  expiresAt = 0;
  remember = true;
  lastingToken.remove();
  passingToken.remove();
}

export const getAccessToken = (): string | undefined => current?.access_token;

export const hasAccessToken = (): boolean => current !== undefined;

/** Where the token is found decides where its successors are kept. */
export function readStoredRefreshToken(): string | undefined {
  const lasting = lastingToken.read();
  if (lasting) {
    remember = true;
    return lasting;
  }
  const passing = passingToken.read();
  if (passing) remember = false;
  return passing || undefined;
}

export const getRefreshToken = (): string | undefined =>
  readStoredRefreshToken() ?? current?.refresh_token;

/** Whether this page can take up an earlier session without asking the user. */
export const hasRestorableSession = (): boolean =>
  !hasAccessToken() && readStoredRefreshToken() !== undefined;

export const accessTokenExpiresWithin = (milliseconds = 30_000): boolean =>
  expiresAt <= Date.now() + milliseconds;

/** The account that an access token stands for; nothing for a token that does not say so. */
export function accessTokenUserId(token = getAccessToken()): number | undefined {
  try {
    const payload = token!.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    const id = Number(JSON.parse(atob(payload)).uid);
    return Number.isSafeInteger(id) && id > 0 ? id : undefined;
  } catch {
    return undefined;
  }
}
