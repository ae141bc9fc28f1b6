import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from './generation.ts';
import { leaveSession } from './leaveSession.ts';
import {
  clearImpersonation,
  findImpersonation,
  hasActed,
  type ImpersonationSession,
} from './storedImpersonation.ts';
import { forgetTokens } from './tokens.ts';

/** An impersonation is never renewed, nor do its calls become those of the administrator: the page starts anew as theirs. */
export function endImpersonation(): void {
  forgetTokens();
  leaveSession({});
}

/** The valid session; one that has run out or cannot be read ends on the way. */
export function readImpersonationSession(): ImpersonationSession | undefined {
  const session = findImpersonation();
  if (session) return session;
  if (hasActed()) endImpersonation();
  else clearImpersonation();
  return undefined;
}

/** For a call or a stream. Fails where the impersonation has run out just now: it must not go on as the administrator's. */
export function impersonationToken(): string | undefined {
  const isSameSession = sessionGuard();
  const session = readImpersonationSession();
  if (!isSameSession()) throw sessionChanged();
  return session?.token;
}

export const isImpersonating = (): boolean => readImpersonationSession() !== undefined;
