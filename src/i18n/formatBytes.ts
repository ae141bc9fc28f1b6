import { formatDecimal } from './formatDecimal.ts';
import { currentLocale } from './languages.ts';

const prefixes = ['', 'K', 'M', 'G', 'T'];

/** Returns "MB", for example, or "Mo" in French. */
export const byteUnit = (prefix = ''): string => prefix + byteSign();

const byteSign = (): string =>
  new Intl.NumberFormat(currentLocale(), { style: 'unit', unit: 'megabyte' })
    .formatToParts(1)
    .find(({ type }) => type === 'unit')!
    .value.slice(1);

/** For example "1.5 KB" or "150 MB". */
export function formatBytes(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return `0 ${byteUnit()}`;
  let value = bytes;
  let unit = 0;
  while (value >= 1024 && unit < prefixes.length - 1) {
    value /= 1024;
    unit += 1;
  }
  const digits = unit === 0 || value >= 100 ? 0 : 1;
  return `${formatDecimal(value, digits)} ${byteUnit(prefixes[unit])}`;
}

/** For example "1 KB" instead of "1.0 KB". */
export const formatBytesCompact = (bytes: number): string =>
  formatBytes(bytes).replace(/[.,]0 /, ' ');
