import type { ReferralAttribution } from '#transport/session/referral.ts';

interface InviteCircumstances {
  /** The service refused an attempt for want of a code. */
  demanded: boolean;
  /** The service makes no account without one. */
  required: boolean;
  referral: ReferralAttribution | undefined;
}

/** Whether to ask for an invite code. Who was referred already has what the service asks for. */
export const asksForInviteCode = ({ demanded, required, referral }: InviteCircumstances): boolean =>
  demanded || (referral ? referral.referral_code !== undefined : required);

export const toInviteCode = (typed: string): string => typed.trim().toUpperCase();

/**
 * What an attempt sends. The code of the link that led here travels as a referral; another one takes its place as an
 * invite code.
 */
export function invitationOf(
  typed: string,
  referral: ReferralAttribution | undefined,
): { inviteCode: string; referral?: ReferralAttribution } {
  const inviteCode = typed.trim();
  const linked = referral?.referral_code;
  if (linked === undefined) return { inviteCode, referral };
  return toInviteCode(linked) === toInviteCode(inviteCode)
    ? { inviteCode: '', referral }
    : { inviteCode };
}
