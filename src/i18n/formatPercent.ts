import { currentLocale } from './languages.ts';

/** "63.5%", or "63,5 %" where the interface language writes it so. */
export const formatPercent = (percent: number): string =>
  (percent / 100).toLocaleString(currentLocale(), { style: 'percent', maximumFractionDigits: 2 });

/** "+10%" for a tenth more, "-10%" for a tenth less. */
export const formatChange = (ratio: number): string =>
  ratio.toLocaleString(currentLocale(), {
    style: 'percent',
    maximumFractionDigits: 0,
    signDisplay: 'exceptZero',
  });
