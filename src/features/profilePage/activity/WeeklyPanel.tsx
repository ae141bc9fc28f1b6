/*
 * Combines two sources into the review of the last seven days: the activity of 14 days from the
 * server, and the moments that the app has from the same seven days. The review is worked out on
 * each render, also before the activity is there, and feeds the date range in the heading, the
 * figures and the bars.
 */
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useMomentsSince } from '#features/moments/useMomentsSince.ts';
import { daysAfter } from '#i18n/isoDays.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { lastTwoWeeks } from './days.ts';
import { useActivity } from './useActivity.ts';
import { WeekFigures } from './WeekFigures.tsx';
import { reviewRange, type WeeklyReview, weeklyReview } from './weeklyReview.ts';
import './weeklyPanel.css';

interface WeeklyPanelProps {
  /** Whether a week without activity is shown as a single line. */
  compactEmpty?: boolean;
}

/**
 * Hidden from screen readers, as the bars only draw the seconds of the days.
 */
function DayBars({ days }: Pick<WeeklyReview, 'days'>) {
  const weekday = new Intl.DateTimeFormat(currentLocale(), { weekday: 'narrow', timeZone: 'UTC' });
  // The minimum of 1 avoids a division by zero in a week without recordings. If the longest day
  // has 3600 seconds, a day with 1800 gets a bar of 50%, and a day with 0 still gets 6%, so that
  // its place stays visible.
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

/** Shows the user's activity of the last seven days. */
export function WeeklyPanel({ compactEmpty = false }: WeeklyPanelProps) {
  const { t } = useTranslation();
  const momentCount = useMomentStore((store) => store.moments.length);
  const activity = useActivity(lastTwoWeeks, momentCount);
  // Today counts as one of the seven days, so the first one is six days back: for March 9 this is
  // March 3.
  const moments = useMomentsSince(daysAfter(useToday(), -6));
  const review = weeklyReview(activity.value, moments);
  // A week counts as empty only if it has neither recorded time nor moments. Without compactEmpty,
  // the figures are shown even if they are zero.
  const isEmpty = compactEmpty && review.seconds === 0 && review.moments === 0;
  return (
    <PageSection title={t('record.review.title')} meta={reviewRange(review)}>
      <LoadedView
        loaded={activity}
        message={t('record.review.unavailable')}
        placeholder={<Skeleton className="h-28 rounded-lg" />}
      >
        {() =>
          isEmpty ? (
            <p className="text-sm text-muted">{t('ui2.shellPages.home.statsEmpty')}</p>
          ) : (
            <WeekFigures review={review}>
              <DayBars days={review.days} />
            </WeekFigures>
          )
        }
      </LoadedView>
    </PageSection>
  );
}
