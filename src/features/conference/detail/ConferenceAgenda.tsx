import { dateText, formatDayHeading } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { CalendarDaysIcon, CalendarSearchIcon } from '#ui/icons/icons.ts';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { AddressSearchField } from '../AddressSearchField.tsx';
import { EventTimes } from '../EventTimes.tsx';
import { ConferenceAgendaList } from './ConferenceAgendaList.tsx';
import { ConferenceVenueRail } from './ConferenceVenueRail.tsx';
import type { ConferenceDetail } from './useConferenceDetail.ts';

/** Lets the user choose a day and, in the list, filter the sessions by track or text. */
function AgendaFilters({ detail }: { detail: ConferenceDetail }) {
  const { t } = useTranslation();
  const { days, day, selectDay, tracks, track, selectTrack, search, setSearch, view } = detail;
  // The calendar is given days but neither a track nor a search text, so these two controls go
  // with the list. Days can be chosen in both views.
  const isList = view === 'list';
  // An empty name is put before the tracks and means all of them, so `selectTrack('')` ends the
  // filtering. `data-track` marks the track buttons, since they share a container with those for
  // the days.
  return (
    <div className="flex flex-wrap items-center gap-3">
      <div className="vl-conference-choices">
        {days.length > 1 &&
          days.map(({ key, date }, index) => (
            <button
              key={key}
              type="button"
              aria-pressed={key === day?.key}
              onClick={() => selectDay(key)}
            >
              <small>{t('conference.dayIndex', { n: index + 1 })}</small>
              <b>{dateText(date, ['weekday'])}</b>
            </button>
          ))}
        {isList &&
          tracks.length > 0 &&
          ['', ...tracks].map((name) => (
            <button
              key={name}
              type="button"
              data-track=""
              aria-pressed={name === track}
              onClick={() => selectTrack(name)}
            >
              {name || t('conference.allTracks')}
            </button>
          ))}
      </div>
      {isList && (
        <AddressSearchField
          label={t('timeline.searchPlaceholder')}
          value={search}
          onChange={setSearch}
          className="vl-conference-search"
        />
      )}
      <SegmentedTabs
        label={t('conference.scheduleTitle')}
        value={view}
        onChange={detail.setView}
        sizing="content"
        tabs={[
          { value: 'list', label: t('conference.viewList') },
          { value: 'calendar', label: t('conference.viewCalendar') },
        ]}
      />
    </div>
  );
}

function ComingCalendar({ failure, onRetry }: StandInProps) {
  // `undefined` means that loading hasn't failed, so the placeholder stays. Any other value is
  // passed on as the cause, along with a way to try again.
  if (failure === undefined) return <Skeleton className="h-96" />;
  return <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />;
}

/**
 * The dynamic import keeps the calendar and its library out of this module's own code. A static
 * import of the same file from here would undo that. The function picks the named export, because
 * the import itself yields the whole module.
 */
const ConferenceCalendarView = lazyPart(
  'conference-calendar',
  async () => (await import('../calendar/ConferenceCalendarView.tsx')).ConferenceCalendarView,
  ComingCalendar,
);

interface ConferenceAgendaProps {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  detail: ConferenceDetail;
}

/** Shows the programme, either as a list for one day or as a calendar. */
export function ConferenceAgenda({ conference, venues, detail }: ConferenceAgendaProps) {
  const { t } = useTranslation();
  const { programme, days, day, sessions, processing, view, selectDay } = detail;
  const { slug, session_count } = conference;
  // Also true before the first page has arrived, because `value` is undefined then. The button for
  // more sessions therefore waits until a page names a successor.
  const isComplete = !programme.value?.next_page_token;
  // Taken from the day and not from `sessions`, so the times above the list describe the day
  // itself, whatever `sessions` leaves out. They rely on the day's sessions being in order of
  // time. For a day with one session, both are the same record.
  const [first, last] = [day?.sessions[0], day?.sessions.at(-1)];

  // The order of these checks matters. The calendar comes first and needs a day, so without one
  // the code goes on to the views below, even if the calendar is chosen.
  function body() {
    if (view === 'calendar' && day)
      return (
        <ConferenceCalendarView slug={slug} days={days} dayKey={day.key} onSelectDay={selectDay} />
      );
    // Must come before the check of `sessions`. A programme without entries leaves `sessions`
    // empty too, and the user would be told that nothing matches instead of that nothing is
    // planned.
    if (programme.value?.items.length === 0)
      return <EmptyState icon={CalendarDaysIcon} title={t('conference.noSessions')} />;
    if (sessions.length === 0)
      return <EmptyState icon={CalendarSearchIcon} title={t('conference.noMatchingSessions')} />;
    return (
      <ConferenceAgendaList
        slug={slug}
        sessions={sessions}
        venues={venues}
        processing={processing}
      />
    );
  }

  // The venues get all items loaded so far, not those of the chosen day. The count names the total
  // only while pages are outstanding: 12 sessions shown out of 80 pass n = 12 and total = 80. If
  // the last session has no end, its start closes the range of times. The button for more stands
  // outside `body`, so it is there for the calendar as well.
  return (
    <section
      id="schedule"
      aria-label={t('conference.scheduleTitle')}
      className="vl-conference-agenda"
    >
      <ConferenceVenueRail
        venues={venues}
        sessions={programme.value?.items ?? []}
        total={session_count}
        chosen={detail.venueId}
        onChoose={detail.selectVenue}
      />
      <AgendaFilters detail={detail} />
      <div className="vl-conference-agenda__about">
        {/* On wider screens, only screen readers need this heading, because the pressed button already names the day. */}
        <h3 className={cn(days.length > 1 && 'sm:sr-only')}>
          {day ? formatDayHeading(day.date) : t('conference.scheduleTitle')}
        </h3>
        <span>
          {isComplete
            ? t('conference.sessionCount', { n: sessions.length })
            : t('conference.sessionCountSoFar', { n: sessions.length, total: session_count })}
        </span>
        {first && last && (
          <EventTimes
            times={[first.starts_at, last.ends_at || last.starts_at]}
            timeZone={conference.time_zone}
          />
        )}
      </div>
      {body()}
      {!isComplete && (
        <MoreButton
          list={programme}
          label={t('conference.showAllSessions', { n: session_count })}
        />
      )}
    </section>
  );
}
