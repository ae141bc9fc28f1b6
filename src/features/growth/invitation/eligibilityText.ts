/*
 * Turns one person's conditions for an offer into a single line of translated text, with a
 * separate text for the case without conditions.
 */
import { formatDate } from '#i18n/dates.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ReferralEligibilityView } from './records.ts';

/** Lists the conditions for taking part in an offer, such as a verified phone number. */
export function eligibilityText(t: Translate, eligibility: ReferralEligibilityView): string {
  const { withinDays: days, registeredFrom, registeredBefore } = eligibility;
  // The order here is the order on screen. False, undefined and 0 are filtered out before joining,
  // so no stray separators appear.
  const parts = [
    days && t('invitation.referral.within', { days }),
    registeredFrom && t('invitation.referral.from', { date: formatDate(registeredFrom) }),
    registeredBefore && t('invitation.referral.before', { date: formatDate(registeredBefore) }),
    eligibility.verifiedPhone && t('invitation.referral.phone'),
    eligibility.verifiedEmail && t('invitation.referral.email'),
  ].filter(Boolean);
  return parts.length > 0 ? parts.join(' · ') : t('invitation.referral.unrestricted');
}
