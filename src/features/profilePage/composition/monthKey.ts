/*
 * Turns dates into month keys and back, and moves between months.
 */
import { isoDayKey } from '#i18n/isoDayKey.ts';

const keyOf = (date: Date) => isoDayKey(date).slice(0, 7);

/** Returns the first day of a month such as "2026-03". */
export function dateOfMonthKey(key: string): Date {
  const [year, month] = key.split('-').map(Number);
  return new Date(year!, month! - 1, 1);
}

export const currentMonthKey = (): string => keyOf(new Date());

/**
 * `Date` carries over into other years: "2026-01" shifted by -1 gives "2025-12".
 */
export function shiftMonthKey(key: string, months: number): string {
  const date = dateOfMonthKey(key);
  return keyOf(new Date(date.getFullYear(), date.getMonth() + months, 1));
}
