/*
 * Draws the weekly review card: figures around a line chart, or a failure view in place of both.
 * The chart measures its own element, turns seconds per day into points in pixels, and uses one
 * path for both the line and the faded area below it. While loading, the card keeps showing the
 * review it was given and only pulses.
 */
import { useId } from 'react';
import { durationText } from '#features/profilePage/activity/durationText.ts';
import { WeekFigures } from '#features/profilePage/activity/WeekFigures.tsx';
import { reviewRange, type WeeklyReview } from '#features/profilePage/activity/weeklyReview.ts';
import { formatMonthDay } from '#i18n/dates.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { ChartLineIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { reviewAxisMax, smoothLine } from './smoothLine.ts';
import './weeklyReview.css';

const height = 150;
/**
 * Room around the plot in pixels: hour labels on the left, dates at the bottom, and half of the
 * last date on the right.
 */
const edge = { top: 10, right: 28, bottom: 22, left: 36 };

/**
 * Labels below one hour are in minutes. This happens on the shortest axis, which ends at 1, so its
 * middle of 0.5 reads "30m".
 */
function hoursLabel(hours: number) {
  if (hours === 0) return '0';
  return hours < 1 ? `${Math.round(hours * 60)}m` : `${hours}h`;
}

/** Shows the recorded time of each day as a line chart. */
function WeeklyReviewChart({ days }: Pick<WeeklyReview, 'days'>) {
  const { t } = useTranslation();
  // A generated id keeps the gradients apart when several charts are on one page.
  const fadeId = useId();
  const [measure, width] = useElementWidth();
  // The axis is at least one hour long, so a week without recordings doesn't divide by zero in
  // yOf. A longest day of 5.2 hours gives 6.
  const most = reviewAxisMax(Math.max(...days.map(({ seconds }) => seconds)) / 3600);
  // Seven days have six gaps: a width of 424 leaves 360 for the plot, so 60 per gap. The maximum
  // with 0 prevents negative widths in a very narrow element. There must be at least two days.
  const column = Math.max(0, width - edge.left - edge.right) / (days.length - 1);
  const bottom = height - edge.bottom;
  // SVG counts y downwards, so more hours give a smaller y. On an axis of 6 hours, 0 is at 128, 3
  // at 69 and 6 at 10.
  const yOf = (hours: number) => bottom - (hours / most) * (bottom - edge.top);
  const points = days.map(
    ({ seconds }, index) => [edge.left + index * column, yOf(seconds / 3600)] as const,
  );
  const line = smoothLine(points);
  return (
    <div ref={measure} className="vl-week-chart">
      {width > 0 && (
        <svg width={width} height={height} role="img" aria-label={t('record.review.chartAria')}>
          <linearGradient id={fadeId} x2="0" y2="1">
            <stop className="vl-week-chart__fade" />
            <stop offset="1" className="vl-week-chart__fade" stopOpacity="0" />
          </linearGradient>
          {[0, most / 2, most].map((hours) => (
            <g key={hours}>
              <path className="vl-week-chart__grid" d={`M${edge.left},${yOf(hours)}H${width}`} />
              <text x={edge.left - 6} y={yOf(hours) + 3} textAnchor="end">
                {hoursLabel(hours)}
              </text>
            </g>
          ))}
          <path fill={`url(#${fadeId})`} d={`${line}V${bottom}H${edge.left}Z`} />
          <path className="vl-week-chart__line" d={line} />
          {days.map(({ day, seconds }, index) => {
            // Points and days have the same order and length, so the index always fits.
            const [x, y] = points[index]!;
            const date = formatMonthDay(dateOfIsoDayKey(day));
            return (
              <g key={day}>
                <title>{`${date} · ${durationText(seconds)}`}</title>
                <rect x={x - column / 2} width={column} height={height} fill="transparent" />
                <circle cx={x} cy={y} r={index === days.length - 1 ? 4 : 2.5} />
                {index % 2 === 0 && (
                  <text x={x} y={height - 6} textAnchor="middle">
                    {date}
                  </text>
                )}
              </g>
            );
          })}
        </svg>
      )}
    </div>
  );
}

interface WeeklyReviewCardProps {
  review: WeeklyReview;
  loading?: boolean;
  /** Set when the review could not be loaded. */
  error?: unknown;
  onRetry?: () => unknown;
}

/** Shows how much was recorded in the last seven days. */
export function WeeklyReviewCard({
  review,
  loading = false,
  error,
  onRetry,
}: WeeklyReviewCardProps) {
  const { t } = useTranslation();
  // Only undefined means success; any other value, even null, shows the failure view and hides the
  // date range.
  const failed = error !== undefined;
  return (
    <div className="vl-card p-4" aria-busy={loading}>
      <PageSection
        title={
          <span className="flex items-center gap-2">
            <ChartLineIcon size={16} aria-hidden className="text-muted" />
            {t('record.review.title')}
          </span>
        }
        meta={!failed && reviewRange(review)}
      >
        {failed ? (
          <LoadFailedView
            message={t('record.review.unavailable')}
            cause={error}
            onRetry={onRetry}
          />
        ) : (
          <WeekFigures review={review}>
            <div className={loading ? 'animate-pulse' : undefined}>
              <WeeklyReviewChart days={review.days} />
            </div>
          </WeekFigures>
        )}
      </PageSection>
    </div>
  );
}
