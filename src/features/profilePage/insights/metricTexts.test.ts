/*
 * Checks the text of a metric value, and the direction and bar lengths of a comparison.
 */
import { expect, test } from 'vitest';
import type { Translate } from '#i18n/texts.ts';
import { formatMetricValue, metricBar, metricChange } from './metricTexts.ts';

/**
 * Returns the last part of the key and the values as JSON, so the rows need no real translations.
 */
const t = ((key: string, values: object) =>
  `${key.split('.').at(-1)} ${JSON.stringify(values)}`) as Translate;

test.each([
  [1234, 'basis_point', '12.34%'],
  [3, 'day', 'insightMetricDays {"value":3}'],
] as const)('formats %s %ss', (value, unit, text) => {
  expect(formatMetricValue(t, value, unit)).toBe(text);
});

// The larger value fills the bar: 100 against 110 gives 91. A change of 0.4% is below the
// threshold, and 1 of 1000 is raised to 4.
test.each([
  [110, 100, 'count', true, [100, 91]],
  [50, 100, 'count', false, [50, 100]],
  [100.4, 100, 'count', undefined, [100, 100]],
  [5, 0, 'count', undefined, [100, 0]],
  [1, 1000, 'count', false, [4, 100]],
  [2000, 1000, 'basis_point', undefined, [100, 50]],
] as const)(
  'compares %s with %s in the unit %s',
  (current_value, previous_value, unit, isUp, bars) => {
    const metric = { current_value, previous_value, unit };
    expect(metricChange(metric)?.isUp).toBe(isUp);
    expect(
      [current_value, previous_value].map((value) => Math.round(metricBar(value, metric))),
    ).toEqual(bars);
  },
);
