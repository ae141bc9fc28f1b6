import { storedKeys, storedText, type StoredText } from '#base/stored.ts';

/** The session of an administrator who acts as another user in this window, for a limited time. */
export interface ImpersonationSession {
  token: string;
  user: Record<string, unknown>;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

const prefix = 'vorlane.impersonation.';
const tab = () => window.sessionStorage;

/** Returns a stored text that is removed at the end of the impersonation. */
export const impersonationText = (name: string): StoredText => storedText(prefix + name, tab);
export const impersonationKeys = (start: string): string[] =>
  storedKeys(prefix + start, tab).map((key) => key.slice(prefix.length));

const storedToken = impersonationText('token');
const storedUser = impersonationText('user');
const storedEnd = impersonationText('expires_at');

/**
 * Whether this page shows the data of the impersonated user. Stays true after the impersonation has expired, so that the
 * page never continues as the administrator.
 */
let showsTheirData = false;
export const showsImpersonatedUser = (): boolean => showsTheirData;

export function storeImpersonation(grant: {
  access_token: string;
  /** In seconds. */
  expires_in: number;
  user: object;
}): void {
  storedToken.write(grant.access_token);
  storedUser.write(JSON.stringify(grant.user));
  storedEnd.write(String(Date.now() + grant.expires_in * 1000));
}

export function clearImpersonation(): void {
  showsTheirData = false;
  for (const name of impersonationKeys('')) impersonationText(name).remove();
}

/**
 * Returns the current impersonation, which this page uses from then on. Returns undefined if there is none, or if it has
 * expired or can't be read.
 */
export function findImpersonation(): ImpersonationSession | undefined {
  const [token, user, end] = [storedToken.read(), storedUser.read(), storedEnd.read()];
  const expiresAt = Number(end);
  if (!token || !user || !Number.isFinite(expiresAt) || expiresAt <= Date.now()) return undefined;
  try {
    const session = { token, user: JSON.parse(user), expiresAt };
    showsTheirData = true;
    return session;
  } catch {
    return undefined;
  }
}

/** Returns the token of the impersonation, even an expired one if the page still shows the other user's data. */
export function impersonatedUserToken(): string | undefined {
  const isTheirs = showsTheirData || Number(storedEnd.read()) > Date.now();
  return isTheirs ? storedToken.read() : undefined;
}
