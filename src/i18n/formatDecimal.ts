import { currentLocale } from './languages.ts';

/** "1.5", or "1,5" where the interface language writes it so. */
export const formatDecimal = (value: number, digits: number): string =>
  value.toLocaleString(currentLocale(), {
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
    useGrouping: false,
  });
