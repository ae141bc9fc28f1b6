/*
 * Renders benefits as a list with a name, a description and a validity line. Offers pass their
 * benefits in directly, while the history passes the single benefit of a grant.
 */
import { formatDate } from '#i18n/dates.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import { GiftIcon } from '#ui/icons/icons.ts';
import type { ReferralBenefitItem } from './records.ts';

/**
 * Picks one of three texts: a number of days, an end date, or permanent.
 */
function validityText(t: Translate, benefit: ReferralBenefitItem): string {
  // Checking the kind first narrows the type, since the unknown variant has no `days` field. The
  // comparison with undefined lets a value of 0 through as a number of days.
  if (benefit.kind === 'theme' && benefit.days !== undefined)
    return t('invitation.referral.days', { days: benefit.days });
  if (benefit.kind === 'theme' && benefit.expiresAt)
    return t('invitation.referral.until', { date: formatDate(benefit.expiresAt) });
  // Reached by themes without an expiry and by benefits of the unknown kind.
  return t('invitation.referral.permanent');
}

/** Lists the benefits of an invitation for one of the two people. */
export function ReferralBenefitList({ items }: { items: readonly ReferralBenefitItem[] }) {
  const { t } = useTranslation();
  return (
    <ul className="grid gap-3 text-sm">
      {items.map((benefit) => (
        <li key={benefit.id} className="flex gap-2.5">
          <GiftIcon size={16} className="mt-0.5 shrink-0 text-accent" />
          <div className="min-w-0 wrap-anywhere">
            <b className="font-medium">{benefit.name}</b>
            <p className="text-muted">
              {benefit.kind === 'theme'
                ? t('invitation.referral.theme', { name: benefit.name })
                : benefit.description}
            </p>
            <small className="text-xs text-muted">{validityText(t, benefit)}</small>
          </div>
        </li>
      ))}
    </ul>
  );
}
