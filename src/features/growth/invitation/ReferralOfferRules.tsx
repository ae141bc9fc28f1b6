/*
 * Explains an offer in three parts: what the inviter gets, what the redeemer gets, and the rules
 * that apply. The data comes from mapReferralOffer, in which enum values are plain numbers, so the
 * texts for them are looked up by number. Both people's conditions go through the same function,
 * which joins them into one line.
 */
import type { ReactNode } from 'react';
import { formatDate } from '#i18n/dates.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import type { ReferralEligibilityView, ReferralOfferView } from './records.ts';
import { ReferralBenefitList } from './ReferralBenefitList.tsx';

/** Lists the conditions for taking part in an offer, such as a verified phone number. */
function eligibilityText(t: Translate, eligibility: ReferralEligibilityView): string {
  const { withinDays: days, registeredFrom, registeredBefore } = eligibility;
  // Unset conditions are undefined or false and drop out in the filter, as does a day count of 0.
  // With `withinDays` 30 and a required phone number, two parts remain and are joined by one dot.
  const parts = [
    days && t('invitation.referral.within', { days }),
    registeredFrom && t('invitation.referral.from', { date: formatDate(registeredFrom) }),
    registeredBefore && t('invitation.referral.before', { date: formatDate(registeredBefore) }),
    eligibility.verifiedPhone && t('invitation.referral.phone'),
    eligibility.verifiedEmail && t('invitation.referral.email'),
  ].filter(Boolean);
  // An empty list means that nothing restricts this person, which is stated instead of leaving the
  // line blank.
  return parts.length > 0 ? parts.join(' · ') : t('invitation.referral.unrestricted');
}

const Part = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="grid gap-2 border-t border-line pt-4">
    <h4 className="font-semibold">{title}</h4>
    {children}
  </section>
);

/** Shows an offer with its benefits, conditions and limits. */
export function ReferralOfferRules({ offer }: { offer: ReferralOfferView }) {
  const { t } = useTranslation();
  const { limits, legacyEligibility, legacyPendingPolicy, startsAt, endsAt } = offer;
  // Builds the text key from the number, so subject 1 reads `invitation.referral.subject.1`. The
  // empty default replaces the usual fallback of showing the key itself, and it makes `legacyRule`
  // falsy, which hides its list entry.
  const named = (group: 'subject' | 'window' | 'legacy', number: number) =>
    t(`invitation.referral.${group}.${number}`, { defaultValue: '' });
  // A newer service may send rules that have no text in this version. They are left out.
  const legacyRule = named('legacy', legacyEligibility);
  // Limits are keyed by subject and window together, so an offer should hold each pair once. A
  // pending policy of 2 selects the supersede text, and every other number selects the preserve
  // text. Start and end dates appear independently of each other.
  return (
    <div className="grid gap-4 text-sm">
      <div className="grid gap-1">
        <h3 className="text-base font-semibold wrap-anywhere">{offer.name}</h3>
        {offer.description && <p className="text-muted">{offer.description}</p>}
      </div>
      <Part title={t('invitation.referral.inviter')}>
        <ReferralBenefitList items={offer.inviter} />
        <p className="text-xs text-muted">{eligibilityText(t, offer.inviterEligibility)}</p>
      </Part>
      <Part title={t('invitation.referral.redeemer')}>
        <ReferralBenefitList items={offer.redeemer} />
        <p className="text-xs text-muted">{eligibilityText(t, offer.redeemerEligibility)}</p>
      </Part>
      <Part title={t('invitation.referral.rules')}>
        <ul className="grid list-disc gap-1 pl-4 text-muted">
          {limits.map(({ subject, window, max }) => (
            <li key={`${subject} ${window}`}>
              {t('invitation.referral.limit', {
                subject: named('subject', subject),
                window: named('window', window),
                max,
              })}
            </li>
          ))}
          {limits.length === 0 && <li>{t('invitation.referral.noLimits')}</li>}
          {legacyRule && <li>{legacyRule}</li>}
          <li>
            {t(
              legacyPendingPolicy === 2
                ? 'invitation.referral.supersede'
                : 'invitation.referral.preserve',
            )}
          </li>
          {startsAt && <li>{t('invitation.referral.starts', { date: formatDate(startsAt) })}</li>}
          {endsAt && <li>{t('invitation.referral.ends', { date: formatDate(endsAt) })}</li>}
        </ul>
      </Part>
    </div>
  );
}
