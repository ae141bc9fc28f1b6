/*
 * Writes a byte count as a short text in steps of 1024, with the decimal sign left to
 * formatDecimal.
 */
import { formatDecimal } from './formatDecimal.ts';

const units = ['B', 'KB', 'MB', 'GB', 'TB'];

/** "1.5 KB", "150 MB" */
export function formatBytes(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '0 B';
  let value = bytes;
  let unit = 0;
  // The second condition stops at the last unit, so larger values simply grow in TB.
  while (value >= 1024 && unit < units.length - 1) {
    value /= 1024;
    unit += 1;
  }
  // Whole bytes and values from 100 up get no decimal: 1536 becomes 1.5 and reads "1.5 KB", while
  // 150 MB stays "150 MB".
  const digits = unit === 0 || value >= 100 ? 0 : 1;
  return `${formatDecimal(value, digits)} ${units[unit]}`;
}

/** Leaves out a decimal that says nothing: "1 KB". */
export const formatBytesCompact = (bytes: number): string =>
  formatBytes(bytes).replace(/[.,]0 /, ' ');
