import { storedText } from '#base/stored.ts';

/** The session of an administrator who acts as another user in this tab, for a limited time. */
interface ImpersonationSession {
  token: string;
  user: Record<string, unknown>;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

const stored = (name: string) =>
  storedText(`vorlane.impersonation.${name}`, () => window.sessionStorage);
const storedToken = stored('token');
const storedUser = stored('user');
const storedEnd = stored('expires_at');

export function clearImpersonation(): void {
  for (const text of [storedToken, storedUser, storedEnd]) text.remove();
}

/** Returns the current impersonation. Removes it if it has expired or can't be read, and returns undefined. */
export function readImpersonationSession(): ImpersonationSession | undefined {
  const [token, user, end] = [storedToken.read(), storedUser.read(), storedEnd.read()];
  if (!token || !user || !end) return undefined;
  const expiresAt = Number(end);
  try {
    if (expiresAt > Date.now()) return { token, user: JSON.parse(user), expiresAt };
  } catch {
    // The stored user is damaged, so end the impersonation.
  }
  clearImpersonation();
  return undefined;
}

/** Returns the token that requests use in place of the administrator's own one. */
export const impersonationToken = (): string | undefined => readImpersonationSession()?.token;

export const isImpersonating = (): boolean => readImpersonationSession() !== undefined;
