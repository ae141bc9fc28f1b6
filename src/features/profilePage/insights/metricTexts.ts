import type { RecentInsightMetricEvidence } from '#features/profile/recentInsight.ts';
import { formatChange, formatPercent } from '#i18n/formatPercent.ts';
import type { Translate } from '#i18n/texts.ts';
import { durationText } from '../activity/durationText.ts';

type Metric = Pick<RecentInsightMetricEvidence, 'unit' | 'current_value' | 'previous_value'>;

export function formatMetricValue(t: Translate, value: number, unit: Metric['unit']): string {
  switch (unit) {
    case 'basis_point':
      return formatPercent(value / 100);
    case 'second':
      return durationText(value);
    case 'day':
      return t('profile.insightMetricDays', { value });
    default:
      return t('profile.insightMetricCount', { value });
  }
}

/** Smaller relative changes are ignored. */
const leastChange = 0.005;

/** Returns the relative change of a figure, such as "+10%", or undefined if there is no change to show. */
export function metricChange(metric: Metric): { isUp: boolean; text: string } | undefined {
  const { unit, current_value, previous_value } = metric;
  if (unit === 'basis_point' || previous_value <= 0) return undefined;
  const ratio = (current_value - previous_value) / previous_value;
  if (Math.abs(ratio) < leastChange) return undefined;
  return { isUp: ratio > 0, text: formatChange(ratio) };
}

/** Returns the length of a bar in percent. Small values get at least 4 percent, so that they are visible. */
export const metricBar = (value: number, { current_value, previous_value }: Metric): number =>
  value > 0 ? Math.max(4, (value / Math.max(current_value, previous_value, 1)) * 100) : 0;
