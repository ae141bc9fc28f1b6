import { useTranslation } from '#texts/texts.ts';
import { ChartLineIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { WeekFigures } from '#features/profilePage/activity/WeekFigures.tsx';
import { WeeklyReviewChart } from './WeeklyReviewChart.tsx';
import { reviewRange, type WeeklyReview } from '#features/profilePage/activity/weeklyReview.ts';

interface WeeklyReviewCardProps {
  review: WeeklyReview;
  loading?: boolean;
  /** Why it could not be loaded. */
  error?: unknown;
  onRetry?: () => unknown;
}

/** The last seven days, with a line for how long was recorded. */
export function WeeklyReviewCard({
  review,
  loading = false,
  error,
  onRetry,
}: WeeklyReviewCardProps) {
  const { t } = useTranslation();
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
