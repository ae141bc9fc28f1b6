import { storedText } from '#base/stored.ts';
import { resetSession, sessionGuard } from './generation.ts';
import { hooks } from '#transport/hooks.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';

/** An administrator acting as another user in this browser window, for a limited time. */
export interface ImpersonationSession {
  token: string;
  user: Record<string, unknown>;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

const inThisWindow = (name: string) =>
  storedText(`vorlane.impersonation.${name}`, () => window.sessionStorage);

const storedToken = inThisWindow('token');
const storedUser = inThisWindow('user');
const storedEnd = inThisWindow('expires_at');

/** Whether this page has acted as the other user, so that what it shows is theirs. */
let inUse = false;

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
  for (const entry of [storedToken, storedUser, storedEnd]) entry.remove();
}

/** An impersonation is never renewed, nor do its calls become those of the administrator: the page starts anew as theirs. */
export function endImpersonation(): void {
  clearImpersonation();
  resetSession();
  hooks.reloadPage();
}

/** The valid session; one that has run out or cannot be read ends on the way. */
export function readImpersonationSession(): ImpersonationSession | undefined {
  const [token, user, end] = [storedToken.read(), storedUser.read(), storedEnd.read()];
  if (!token || !user || !end) return undefined;
  const expiresAt = Number(end);
  try {
    if (Number.isFinite(expiresAt) && expiresAt > Date.now()) {
      const session = { token, user: JSON.parse(user), expiresAt };
      inUse = true;
      return session;
    }
  } catch {
    // A user that is not JSON ends the session below.
  }
  if (inUse) endImpersonation();
  else clearImpersonation();
  return undefined;
}

/** Also when it has run out: until the page starts anew, what it shows is still the other user's. */
export function actingToken(): string | undefined {
  const isTheirs = inUse || Number(storedEnd.read()) > Date.now();
  return isTheirs ? storedToken.read() : undefined;
}

/** For a call or a stream. Fails where the impersonation has run out just now: it must not go on as the administrator's. */
export function impersonationToken(): string | undefined {
  const isSameSession = sessionGuard();
  const session = readImpersonationSession();
  if (!isSameSession()) throw sessionChanged();
  return session?.token;
}

export const isImpersonating = (): boolean => readImpersonationSession() !== undefined;
