import { currentLocale } from './languages.ts';

/** For example "63.5%", or "63,5 %" in French. */
export const formatPercent = (percent: number): string =>
  (percent / 100).toLocaleString(currentLocale(), { style: 'percent', maximumFractionDigits: 2 });

/** For example "+10%" for 0.1, and "-10%" for -0.1. */
export const formatChange = (ratio: number): string =>
  ratio.toLocaleString(currentLocale(), {
    style: 'percent',
    maximumFractionDigits: 0,
    signDisplay: 'exceptZero',
  });
