import { currentLocale } from '#i18n/languages.ts';
import type { GrowthRewardRecord } from '#models/growth/rewardClaim.ts';

type Specification = GrowthRewardRecord['specification'];

/** Returns the name of the image for a reward. */
export function rewardArt(specification: Specification): 'gift-gold' | 'gift-mint' | 'skin' {
  switch (specification.kind) {
    case 'theme_grant':
      return specification.theme_id.startsWith('badge-') ? 'gift-gold' : 'skin';
    case 'manual_cash':
    case 'manual_physical':
      return 'gift-gold';
    default:
      return 'gift-mint';
  }
}

/** Returns the amount of a money reward, for example "CN¥5". Returns undefined for other rewards. */
export function rewardValue(specification: Specification): string | undefined {
  if (specification.kind !== 'manual_cash') return undefined;
  const amount = specification.amount_cents / 100;
  const currency = specification.currency || 'CNY';
  try {
    const style = { style: 'currency', currency, minimumFractionDigits: 0 } as const;
    return amount.toLocaleString(currentLocale(), style);
  } catch {
    // The service may send a text that isn't a currency code.
    return `${amount} ${currency}`;
  }
}
