import { storedKeys, storedText, type StoredText } from '#base/stored.ts';

/** An administrator acting as another user in this browser window, for a limited time. */
export interface ImpersonationSession {
  token: string;
  user: Record<string, unknown>;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

const prefix = 'vorlane.impersonation.';
const tab = () => window.sessionStorage;

/** What belongs to the impersonation goes with it. */
export const whileActing = (name: string): StoredText => storedText(prefix + name, tab);
export const keysWhileActing = (start: string): string[] =>
  storedKeys(prefix + start, tab).map((key) => key.slice(prefix.length));

const storedToken = whileActing('token');
const storedUser = whileActing('user');
const storedEnd = whileActing('expires_at');

/** Whether this page has acted as the other user, so that what it shows is theirs. */
let inUse = false;
export const hasActed = (): boolean => inUse;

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
  inUse = false;
  for (const name of keysWhileActing('')) whileActing(name).remove();
}

/** Nothing of one that has run out or cannot be read. */
export function findImpersonation(): ImpersonationSession | undefined {
  const [token, user, end] = [storedToken.read(), storedUser.read(), storedEnd.read()];
  const expiresAt = Number(end);
  if (!token || !user || !Number.isFinite(expiresAt) || expiresAt <= Date.now()) return undefined;
  try {
    const session = { token, user: JSON.parse(user), expiresAt };
    inUse = true;
    return session;
  } catch {
    return undefined;
  }
}

/** Also when it has run out: until the page starts anew, what it shows is still the other user's. */
export function actingToken(): string | undefined {
  const isTheirs = inUse || Number(storedEnd.read()) > Date.now();
  return isTheirs ? storedToken.read() : undefined;
}
