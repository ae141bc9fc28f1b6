import { currentLocale } from './languages.ts';

/** For example "1.5", or "1,5" in French. */
export const formatDecimal = (value: number, digits: number): string =>
  value.toLocaleString(currentLocale(), {
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
    useGrouping: false,
  });
