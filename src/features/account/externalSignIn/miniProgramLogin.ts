import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';
import { toBase64Url } from '#hosts/base64.ts';
import type { ReferralAttribution } from '../session/referral.ts';
import { readReturnTo } from '../session/returnPath.ts';

const lifetimeMs = 300_000;

/** Sign-in that the user completes on a page of the mini program. */
export interface MiniProgramLoginAttempt {
  /** Random text that the mini program returns unchanged. Identifies the attempt. */
  state: string;
  /** Secret that proves to the service that this client started the sign-in. The mini program gets only its hash. */
  verifier: string;
  /** Path to open after the sign-in. */
  returnTo: string;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

/** Parameters for the sign-in page of the mini program. */
export interface MiniProgramLoginQuery {
  state: string;
  challenge: string;
  origin: string;
  inviteCode?: string;
  referralCode?: string;
  referralSourceToken?: string;
}

const attempt = storedRecord(
  'vorlane.mini_program.login',
  (stored) => stored as MiniProgramLoginAttempt | undefined,
);

/** Whether the text looks like 32 bytes in Base64url. */
const isWellFormed = (text: unknown): text is string =>
  typeof text === 'string' && /^[\w-]{43}$/.test(text);

export const clearMiniProgramLoginAttempt = (): void => attempt.remove();

/** Starts a sign-in attempt, which replaces any earlier attempt. Throws if the attempt can't be stored. */
export function createMiniProgramLoginAttempt(
  returnTo: string,
  inviteCode?: string,
  { referral_code, referral_source_token }: ReferralAttribution = {},
): MiniProgramLoginQuery {
  const state = toBase64Url(randomBytes(32));
  const verifier = toBase64Url(randomBytes(32));
  const expiresAt = Date.now() + lifetimeMs;
  attempt.write({ state, verifier, returnTo: readReturnTo({ returnTo }), expiresAt });
  if (attempt.read()?.state !== state) throw new Error('The sign-in attempt cannot be stored');
  return {
    state,
    challenge: toBase64Url(sha256(new TextEncoder().encode(verifier))),
    origin: location.origin,
    ...(inviteCode && { inviteCode }),
    ...(referral_code && { referralCode: referral_code }),
    ...(referral_source_token && { referralSourceToken: referral_source_token }),
  };
}

/**
 * Returns the attempt with this state and removes it, so that each attempt is used only once. Returns undefined if
 * there is none or it has expired.
 */
export function takeMiniProgramLoginAttempt(state: string): MiniProgramLoginAttempt | undefined {
  const kept = attempt.read();
  if (!isWellFormed(state) || kept?.state !== state) return undefined;
  clearMiniProgramLoginAttempt();
  const { verifier, expiresAt } = kept;
  const timeLeft = expiresAt - Date.now();
  if (!isWellFormed(verifier) || !(timeLeft > 0 && timeLeft <= lifetimeMs)) return undefined;
  return { state, verifier, expiresAt, returnTo: readReturnTo(kept) };
}
