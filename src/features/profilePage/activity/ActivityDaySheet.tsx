/*
 * Shows one day's activity in a sheet that is open for as long as a day is set. The content loads
 * the day by its key and merges its moments and chats into one sorted array, from which the count,
 * the time span and the rows are all taken. Opening a row closes the sheet and then goes to the
 * path of that row.
 */
import { useNavigate } from 'react-router';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { CalendarIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { activityApi } from './api.ts';
import { DayHighlights } from './DayHighlights.tsx';
import { DayRecordList } from './DayRecordList.tsx';
import { dayRecords, timeSpan } from './dayRecords.ts';
import { durationText } from './durationText.ts';

/**
 * Loads a day, and on the way asks the moment store to load titles for its moments. The second
 * load is not awaited, so the day can be shown before those titles are there.
 */
async function readDay(day: string) {
  const activity = await activityApi.getActivityDay({ day, time_zone: deviceTimeZone() });
  // Moments without a document_id are dropped here. The flatMap also narrows the type, so that
  // document_id is a plain string in the result.
  const named = activity.moments.flatMap(({ moment_id, document_id }) =>
    document_id ? { moment_id, document_id } : [],
  );
  void useMomentStore.getState().loadActivityMomentTitles(named);
  return activity;
}

function DayContent({ day, onClose }: { day: string; onClose: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const loaded = useLoaded(day, () => readDay(day));
  // Closes the sheet before the route changes, so that it doesn't stay open over the page that was
  // opened.
  function open(path: string) {
    onClose();
    void navigate(path);
  }
  return (
    <LoadedView loaded={loaded} message={t('record.activity.dayUnavailable')}>
      {(activity) => {
        const records = dayRecords(activity);
        return (
          <div className="grid gap-6">
            <StatList>
              <Stat label={t('record.activity.dayRecords')} value={records.length} />
              <Stat
                label={t('record.activity.recorded')}
                value={durationText(activity.summary.recording_seconds)}
              />
              <Stat label={t('record.activity.timeSpan')} value={timeSpan(records)} />
            </StatList>
            <DayHighlights activity={activity} />
            {records.length > 0 ? (
              <DayRecordList records={records} onOpen={open} />
            ) : (
              <EmptyState compact icon={CalendarIcon} title={t('record.activity.dayEmpty')} />
            )}
          </div>
        );
      }}
    </LoadedView>
  );
}

/** Shows what the user did on a day. */
export function ActivityDaySheet({ day, onClose }: { day?: string; onClose: () => void }) {
  // A day such as "2026-03-05" is parsed as midnight in UTC. It has to be formatted in UTC too: in
  // a time zone behind UTC, the title would otherwise name March 4.
  const title = new Intl.DateTimeFormat(currentLocale(), {
    weekday: 'short',
    month: 'long',
    day: 'numeric',
    timeZone: 'UTC',
  });
  return (
    <FloatingSheet
      open={day !== undefined}
      onClose={onClose}
      title={day && title.format(Date.parse(day))}
    >
      {day && <DayContent day={day} onClose={onClose} />}
    </FloatingSheet>
  );
}
