import { sha256 } from '@noble/hashes/sha2.js';
import { toBase64Url } from '#hosts/base64.ts';
import { randomBytes } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';
import type { ReferralAttribution } from '../session/referral.ts';
import { readReturnTo } from '../session/returnPath.ts';

const lifetime = 300_000;

/** A sign-in that the mini program's own page completes. */
export interface MiniProgramLoginAttempt {
  /** Comes back with the answer. */
  state: string;
  /** Never leaves this client before the exchange: it proves who asked. */
  verifier: string;
  /** Where to go after the sign-in. */
  returnTo: string;
  /** In milliseconds since the epoch. */
  expiresAt: number;
}

/** What the mini program's sign-in page must know. */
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

/** 32 bytes in Base64url. */
const isWellFormed = (text: unknown): text is string =>
  typeof text === 'string' && /^[\w-]{43}$/.test(text);

export const clearMiniProgramLoginAttempt = (): void => attempt.remove();

/** Begins an attempt in place of any earlier one. Fails where it cannot be kept. */
export function createMiniProgramLoginAttempt(
  returnTo: string,
  inviteCode?: string,
  { referral_code, referral_source_token }: ReferralAttribution = {},
): MiniProgramLoginQuery {
  const state = toBase64Url(randomBytes(32));
  const verifier = toBase64Url(randomBytes(32));
  const expiresAt = Date.now() + lifetime;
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

/** The attempt that an answer belongs to, good for one answer. Another state leaves it in place. */
export function takeMiniProgramLoginAttempt(state: string): MiniProgramLoginAttempt | undefined {
  const kept = attempt.read();
  if (!isWellFormed(state) || kept?.state !== state) return undefined;
  clearMiniProgramLoginAttempt();
  const { verifier, expiresAt } = kept;
  const timeLeft = expiresAt - Date.now();
  if (!isWellFormed(verifier) || !(timeLeft > 0 && timeLeft <= lifetime)) return undefined;
  return { state, verifier, expiresAt, returnTo: readReturnTo(kept) };
}
