/*
 * Shows the figures of a finished weekly review next to a chart that the parent passes in. Nothing
 * is calculated from activity here; values are just formatted, and a missing one is shown as a
 * dash.
 */
import type { ReactNode } from 'react';
import { formatChange } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { TrendingDownIcon, TrendingUpIcon } from '#ui/icons/icons.ts';
import { durationText } from './durationText.ts';
import type { WeeklyReview } from './weeklyReview.ts';
import './weeklyPanel.css';

/** Shows by how many percent the recorded time has changed since the week before. */
function WeeklyChange({ change = 0 }: { change?: number | undefined }) {
  // An unknown change has the default 0, so it is treated like no change: neither gets an arrow.
  if (change === 0) return null;
  // The change is in whole percent, but it is formatted from a fraction. A change of -50 gets the
  // falling arrow and is passed on as -0.5.
  const Icon = change > 0 ? TrendingUpIcon : TrendingDownIcon;
  return (
    <span className="vl-week-change" data-trend={change > 0 ? 'up' : 'down'}>
      <Icon size={12} aria-hidden />
      {formatChange(change / 100)}
    </span>
  );
}

interface WeekFiguresProps {
  review: WeeklyReview;
  /** A chart of the days. */
  children: ReactNode;
}

/** Shows the figures of a week, and a chart beside them. */
export function WeekFigures({ review, children }: WeekFiguresProps) {
  const { t } = useTranslation();
  // summaries and recordings can be undefined, which means unknown and is shown as a dash. A real
  // 0 stays a 0. If previousSeconds is 0, there is nothing to compare with, and a text says this
  // instead.
  const { seconds, previousSeconds, change, moments, summaries, activeDays, recordings } = review;
  return (
    <div className="grid gap-4">
      <div className="vl-week">
        <StatList>
          <Stat
            label={t('record.review.duration')}
            value={durationText(seconds)}
            extra={<WeeklyChange change={change} />}
          />
          <Stat label={t('record.review.moments')} value={moments} />
          <Stat label={t('record.review.summaries')} value={summaries ?? '–'} />
          <Stat label={t('record.review.activeDays')} value={activeDays} />
        </StatList>
        {children}
      </div>
      <p className="text-xs text-muted">
        {t('record.review.recordings', { n: recordings ?? '–' })}
        {' · '}
        {previousSeconds > 0
          ? t('record.review.versusPreviousPeriod', { value: durationText(previousSeconds) })
          : t('record.review.noBaseline')}
      </p>
    </div>
  );
}
