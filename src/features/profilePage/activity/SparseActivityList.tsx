/*
 * Lists the days that have moments, newest first, below a sentence with their number. Opening a
 * row passes its day key to the parent, as a click in the heatmap does. Without such days, the
 * sentence says so and the list is left out.
 */
import { formatDayTitle } from '#i18n/dates.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ActivityDayStats } from './records.ts';

interface SparseActivityListProps {
  days: readonly ActivityDayStats[];
  onSelectDay: (day: string) => void;
}

/** Lists the active days. Used instead of the heatmap if there are only a few active days. */
export function SparseActivityList({ days, onSelectDay }: SparseActivityListProps) {
  const { t } = useTranslation();
  const title = t('record.activity.sparseTitle');
  // Days are picked by their moments, not by intensity or recorded time. Keys such as "2026-03-05"
  // sort by date when compared as text, and the copy made by toSorted leaves the array of the
  // parent unchanged.
  const active = days
    .filter(({ moment_count }) => moment_count > 0)
    .toSorted((one, other) => other.day.localeCompare(one.day));
  return (
    <PageSection title={title}>
      <p className="text-sm text-muted">
        {active.length > 0
          ? t('record.activity.sparseSummary', { count: active.length })
          : t('record.activity.sparseNone')}
      </p>
      {active.length > 0 && (
        <List label={title}>
          {active.map(({ day, moment_count }) => (
            <ListRow
              key={day}
              title={formatDayTitle(dateOfIsoDayKey(day))}
              meta={t('record.activity.sparseCount', { count: moment_count })}
              onOpen={() => onSelectDay(day)}
            />
          ))}
        </List>
      )}
    </PageSection>
  );
}
