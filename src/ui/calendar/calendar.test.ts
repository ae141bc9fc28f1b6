/*
 * Checks the keys and layout of the month calendar, with cases whose first column depends on the
 * day that starts the locale's week.
 */
import { expect, test } from 'vitest';
import { dayKey } from './dayKey.ts';
import { monthGrid, weekdayNames } from './monthGrid.ts';

test.each([
  [new Date(2025, 11, 31), '2025-11-31'],
  [new Date(2026, 2, 1), '2026-2-1'],
])('gives %s the key %s', (day, key) => {
  expect(dayKey(day)).toBe(key);
});

// 1 February 2026 is a Sunday, so a week from Monday puts it in column (0 - 1 + 7) % 7 = 6. The
// malformed last locale falls back to Monday. It lists no names, because `Intl.DateTimeFormat`
// throws for it.
test.each([
  { locale: 'en-US', month: new Date(2026, 1, 14), firstColumn: 0, days: 28, names: 'SMTWTFS' },
  { locale: 'fr-FR', month: new Date(2026, 1, 14), firstColumn: 6, days: 28, names: 'LMMJVSD' },
  {
    locale: 'zh-CN',
    month: new Date(2024, 1, 29),
    firstColumn: 3,
    days: 29,
    names: '一二三四五六日',
  },
  { locale: 'xx-no_locale', month: new Date(2026, 5, 1), firstColumn: 0, days: 30 },
])(
  'starts a month in $locale in column $firstColumn',
  ({ locale, month, firstColumn, days, names }) => {
    const grid = monthGrid(month, locale);
    expect(grid.firstColumn).toBe(firstColumn);
    expect(grid.days.map((day) => day.getDate())).toEqual(
      Array.from({ length: days }, (_, day) => day + 1),
    );
    if (names) expect(weekdayNames(locale).join('')).toBe(names);
  },
);
