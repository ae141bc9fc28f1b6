import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from './generation.ts';
import { leaveSession } from './leaveSession.ts';
import {
  clearImpersonation,
  findImpersonation,
  type ImpersonationSession,
  showsImpersonatedUser,
} from './storedImpersonation.ts';
import { forgetTokens } from './tokens.ts';

/** Ends an impersonation, and reloads the page for the administrator. */
export function endImpersonation(): void {
  forgetTokens();
  leaveSession({});
}

/** Returns the current impersonation. Ends it if it has expired or can't be read, and returns undefined. */
export function readImpersonationSession(): ImpersonationSession | undefined {
  const session = findImpersonation();
  if (session) return session;
  if (showsImpersonatedUser()) endImpersonation();
  else clearImpersonation();
  return undefined;
}

/**
 * Returns the token of the impersonation for a request or a stream. Throws if the impersonation has just expired,
 * because the request must not be sent as the administrator.
 */
export function impersonationToken(): string | undefined {
  const isSameSession = sessionGuard();
  const session = readImpersonationSession();
  if (!isSameSession()) throw sessionChanged();
  return session?.token;
}

export const isImpersonating = (): boolean => readImpersonationSession() !== undefined;
