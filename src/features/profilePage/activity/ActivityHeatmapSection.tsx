/*
 * Loads the activity of the last 52 weeks and shows it either as a heatmap or as a list. Both
 * report a chosen day to the same state, and that state opens the sheet with the day's details.
 * Until there is a value, a section with a neutral title and a placeholder stands in, as it isn't
 * yet known which of the two views fits.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ActivityDaySheet } from './ActivityDaySheet.tsx';
import { mostWeeks } from './activityGrid.ts';
import { ActivityHeatmapCard } from './ActivityHeatmapCard.tsx';
import { lastWeeks } from './days.ts';
import { SparseActivityList } from './SparseActivityList.tsx';
import { useActivity } from './useActivity.ts';

interface ActivityHeatmapSectionProps {
  momentCount: number;
  /** With fewer active days than this, a list is shown instead of the heatmap. */
  sparseBelow?: number;
}

/** Shows on which days of the last year the user was active. A click on a day opens its details. */
export function ActivityHeatmapSection({
  momentCount,
  sparseBelow = 0,
}: ActivityHeatmapSectionProps) {
  const { t } = useTranslation();
  // The chosen day, such as "2026-03-05". While it is undefined, the sheet is closed.
  const [day, setDay] = useState<string>();
  const activity = useActivity(() => lastWeeks(mostWeeks), momentCount);
  return (
    <>
      {activity.value ? (
        <LoadedView loaded={activity} message={t('record.activity.unavailable')}>
          {(heatmap) => {
            // Both components take the same props, so they can be swapped here. With a limit of 5,
            // four active days give the list and five give the heatmap. The default limit of 0
            // keeps the heatmap.
            const Days =
              heatmap.active_days < sparseBelow ? SparseActivityList : ActivityHeatmapCard;
            return <Days days={heatmap.days} onSelectDay={setDay} />;
          }}
        </LoadedView>
      ) : (
        <PageSection title={t('record.activity.sparseTitle')}>
          <LoadedView
            loaded={activity}
            message={t('record.activity.unavailable')}
            placeholder={<Skeleton className="h-36 rounded-lg" />}
          >
            {() => null}
          </LoadedView>
        </PageSection>
      )}
      <ActivityDaySheet day={day} onClose={() => setDay(undefined)} />
    </>
  );
}
