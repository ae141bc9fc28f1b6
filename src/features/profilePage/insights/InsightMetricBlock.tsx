/*
 * Renders one metric as a heading and two rows, the current value above the previous one, each
 * with a bar and a formatted value. The change between both periods appears as a badge beside the
 * heading, if metricChange returns one. metricBar gets the whole evidence along with the value of
 * the row, and its result is used as a width in percent.
 */
import type { RecentInsightMetricEvidence } from '#features/profile/recentInsight.ts';
import { useTranslation } from '#i18n/texts.ts';
import { TrendingDownIcon, TrendingUpIcon } from '#ui/icons/icons.ts';
import { formatMetricValue, metricBar, metricChange } from './metricTexts.ts';

/** Shows a figure beside its value in the previous period. */
export function InsightMetricBlock({ evidence }: { evidence: RecentInsightMetricEvidence }) {
  const { t } = useTranslation();
  const change = metricChange(evidence);
  // Without a change this picks the downward icon, which is never rendered, because the badge
  // needs a change too.
  const ChangeIcon = change?.isUp ? TrendingUpIcon : TrendingDownIcon;
  const rows = [
    { label: t('profile.insightMetricCurrent'), value: evidence.current_value },
    { label: t('profile.insightMetricPrevious'), value: evidence.previous_value },
  ];
  return (
    <div className="vl-insight-metric">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <span className="font-medium">{t(`profile.insightMetricKinds.${evidence.kind}`)}</span>
        {change && (
          <span className="vl-insight-change" data-direction={change.isUp ? 'up' : 'down'}>
            <ChangeIcon size={13} />
            {change.text}
          </span>
        )}
      </div>
      <dl>
        {rows.map(({ label, value }) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>
              <i style={{ width: `${metricBar(value, evidence)}%` }} />
            </dd>
            <dd>{formatMetricValue(t, value, evidence.unit)}</dd>
          </div>
        ))}
      </dl>
    </div>
  );
}
