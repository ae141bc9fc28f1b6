import type { Moment } from '#records/moments/moment.ts';
import { currentLocale } from '#texts/languages.ts';
import { formatMonthDay } from '#texts/dates.ts';
import { dateOfIsoDayKey } from '#texts/isoDayKey.ts';
import { useTranslation } from '#texts/texts.ts';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { lastTwoWeeks } from './days.ts';
import { useActivity } from './useActivity.ts';
import { WeeklyChange } from './WeeklyChange.tsx';
import { hoursText, type WeeklyReview, weeklyReview } from './weeklyReview.ts';
import './weeklyPanel.css';

interface WeeklyPanelProps {
  moments: readonly Moment[];
  /** A week in which nothing happened takes one line. */
  compactEmpty?: boolean;
}

function DayBars({ days }: Pick<WeeklyReview, 'days'>) {
  const weekday = new Intl.DateTimeFormat(currentLocale(), { weekday: 'narrow', timeZone: 'UTC' });
  const longest = Math.max(1, ...days.map(({ seconds }) => seconds));
  return (
    <div className="vl-week-bars" aria-hidden>
      {days.map(({ day, seconds }) => (
        <div key={day} data-empty={seconds === 0 || undefined}>
          <span>
            <span style={{ height: `${Math.max(6, (seconds / longest) * 100)}%` }} />
          </span>
          {weekday.format(Date.parse(day))}
        </div>
      ))}
    </div>
  );
}

function WeekFigures({ review }: { review: WeeklyReview }) {
  const { t } = useTranslation();
  const { seconds, previousSeconds, change, moments, summaries, activeDays, recordings } = review;
  return (
    <div className="grid gap-4">
      <div className="vl-week">
        <StatList>
          <Stat
            label={t('record.review.duration')}
            value={hoursText(seconds)}
            unit={t('record.review.hoursUnit')}
            extra={<WeeklyChange change={change} />}
          />
          <Stat label={t('record.review.moments')} value={moments} />
          <Stat label={t('record.review.summaries')} value={summaries} />
          <Stat label={t('record.review.activeDays')} value={activeDays} />
        </StatList>
        <DayBars days={review.days} />
      </div>
      <p className="text-xs text-muted">
        {t('record.review.recordings', { n: recordings })}
        {' · '}
        {previousSeconds > 0
          ? t('record.review.versusPreviousPeriod', { value: hoursText(previousSeconds) })
          : t('record.review.noBaseline')}
      </p>
    </div>
  );
}

/** What the last seven days have brought. */
export function WeeklyPanel({ moments, compactEmpty = false }: WeeklyPanelProps) {
  const { t } = useTranslation();
  const activity = useActivity(lastTwoWeeks, moments.length);
  const review = weeklyReview(activity.value, moments);
  const [first, last] = [review.days[0], review.days.at(-1)].map((point) =>
    formatMonthDay(dateOfIsoDayKey(point!.day)),
  );
  const isEmpty = compactEmpty && review.seconds === 0 && review.moments === 0;
  return (
    <PageSection title={t('record.review.title')} meta={`${first} – ${last}`}>
      <LoadedView
        loaded={activity}
        message={t('record.review.unavailable')}
        placeholder={<Skeleton className="h-28 rounded-lg" />}
      >
        {() =>
          isEmpty ? (
            <p className="text-sm text-muted">{t('ui2.shellPages.home.statsEmpty')}</p>
          ) : (
            <WeekFigures review={review} />
          )
        }
      </LoadedView>
    </PageSection>
  );
}
