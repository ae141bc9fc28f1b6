import type { AuthConfig } from '#features/account/session/authConfig.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';

interface InviteDemand {
  /** The service refused an attempt for want of a valid code. */
  inviteDemanded: boolean;
  config?: Pick<AuthConfig, 'invite_required'>;
}

/** Whether to ask for an invite code. Who was referred already has what the service asks for. */
export function asksForInviteCode(
  { inviteDemanded, config }: InviteDemand,
  referral: ReferralAttribution | undefined,
): boolean {
  if (inviteDemanded) return true;
  return referral ? referral.referral_code !== undefined : config?.invite_required === true;
}

const plainCode = (typed: string) => typed.normalize('NFKC').trim();

export const toInviteCode = (typed: string): string => plainCode(typed).toUpperCase();

/**
 * What an attempt sends. The code of the link that led here travels as a referral; another one takes its place as an
 * invite code.
 */
export function invitationOf(
  typed: string,
  referral: ReferralAttribution | undefined,
): { inviteCode: string; referral?: ReferralAttribution } {
  const inviteCode = plainCode(typed);
  const linked = referral?.referral_code;
  if (linked === undefined) return { inviteCode, referral };
  return toInviteCode(linked) === toInviteCode(inviteCode)
    ? { inviteCode: '', referral }
    : { inviteCode };
}
