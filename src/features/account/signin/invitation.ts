import { visibleText } from '#base/visibleText.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';

interface InviteDemand {
  /** Set when the service has refused an attempt because the invite code was missing or wrong. */
  inviteDemanded: boolean;
  config?: Pick<AuthConfig, 'invite_required'>;
}

/** Whether to show the field for an invite code. Users who come from a shared page need no code. */
export function asksForInviteCode(
  { inviteDemanded, config }: InviteDemand,
  referral: ReferralAttribution | undefined,
): boolean {
  if (inviteDemanded) return true;
  return referral ? referral.referral_code !== undefined : config?.invite_required === true;
}

export const toInviteCode = (typed: string): string => visibleText(typed).toUpperCase();

/**
 * Returns the invite code and referral to send. If the user has replaced the code of a referral link, only the typed
 * code is sent.
 */
export function invitationOf(
  typed: string,
  referral: ReferralAttribution | undefined,
): { inviteCode: string; referral?: ReferralAttribution } {
  const inviteCode = visibleText(typed);
  const linked = referral?.referral_code;
  if (linked === undefined) return { inviteCode, referral };
  return toInviteCode(linked) === toInviteCode(inviteCode)
    ? { inviteCode: '', referral }
    : { inviteCode };
}
