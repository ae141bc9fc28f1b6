import { currentLocale } from './languages.ts';

/** "63.5%", or "63,5 %" where the interface language writes it so. */
export const formatPercent = (percent: number): string =>
  (percent / 100).toLocaleString(currentLocale(), { style: 'percent', maximumFractionDigits: 2 });
