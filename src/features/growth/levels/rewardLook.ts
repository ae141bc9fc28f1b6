import { currentLocale } from '#i18n/languages.ts';
import type { GrowthRewardRecord } from '#models/growth/rewardClaim.ts';

type Specification = GrowthRewardRecord['specification'];

/** The name of the picture that stands for a reward. */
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

/** "CN¥5" for money, nothing for everything else. */
export function rewardValue(specification: Specification): string | undefined {
  if (specification.kind !== 'manual_cash') return undefined;
  const amount = specification.amount_cents / 100;
  const currency = specification.currency || 'CNY';
  try {
    const style = { style: 'currency', currency, minimumFractionDigits: 0 } as const;
    return amount.toLocaleString(currentLocale(), style);
  } catch {
    // Not every text that the service may send is a currency.
    return `${amount} ${currency}`;
  }
}
