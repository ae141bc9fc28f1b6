/*
 * Turns the specification of a benefit into one short line of text: the word for a theme, followed
 * by how long it is valid if that is known. A benefit of another kind ends early with an empty
 * text.
 */
import { formatDate } from '#i18n/dates.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ActivityBenefitRecord } from './records.ts';

type ThemeSpecification = Extract<ActivityBenefitRecord['specification'], { kind: 'theme' }>;

function validityText(t: Translate, { validity }: ThemeSpecification): string {
  switch (validity?.kind) {
    case 'valid_days':
      return t('activityCenter.validDays', { days: validity.days });
    case 'expires_at':
      return t('activityCenter.expiresAt', { date: formatDate(validity.expires_at) });
    case 'permanent':
      return t('activityCenter.permanent');
    default:
      // Reached when the service gave no validity. `filter(Boolean)` below drops the empty text,
      // so no separator is left after the theme.
      return '';
  }
}

/** Describes a theme and how long the user may use it. Returns an empty text for other benefits. */
export function activityBenefitText(
  t: Translate,
  { specification }: Pick<ActivityBenefitRecord, 'specification'>,
): string {
  if (specification.kind !== 'theme') return '';
  const parts = [t('activityCenter.theme'), validityText(t, specification)];
  return parts.filter(Boolean).join(' · ');
}
