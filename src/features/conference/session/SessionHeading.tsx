/*
 * Builds the header of a session page: a status badge, the organizer, the title, the description,
 * and a line with time and place. It is memoized, and SessionContent passes it parts of the
 * session instead of the whole, since ConferenceSessionView creates a new session object whenever
 * it renders loaded details. A render of the page that leaves these parts unchanged then skips the
 * header.
 */
import { memo } from 'react';
import { formatDateTime } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { ClockIcon, FileCheckIcon, MapPinIcon, RadioIcon } from '#ui/icons/icons.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { ConferenceOrganizerCredit } from '../frame/ConferenceOrganizerCredit.tsx';
import { roomName } from '../roomName.ts';
import { ConferencePersonalPromo } from './ConferencePersonalPromo.tsx';

interface SessionHeadingProps {
  session: ConferenceSessionRecord;
  /** Venues of the conference that have been loaded. */
  venues: ConferenceVenueRecord[];
  organizerName?: string;
  /**
   * Wins over `minutesReady`: when both are set, only the live badge appears.
   */
  streaming: boolean;
  minutesReady: boolean;
  /** Whether there is room beside the title. */
  hasColumns: boolean;
}

/** Shows the title, description, time and place of a session. */
export const SessionHeading = memo(function SessionHeading({
  session,
  venues,
  organizerName = '',
  streaming,
  minutesReady,
  hasColumns,
}: SessionHeadingProps) {
  const { t } = useTranslation();
  const { title, description, starts_at, ends_at, track } = session;
  // Missing parts leave no stray separator: track "Design" and room "Hall 2" give "Design · Hall
  // 2", the track alone gives "Design", and with neither the empty string hides the place.
  const location = [track, roomName(session, venues)].filter(Boolean).join(' · ');
  const endsSameDay = isoDayKey(ends_at) === isoDayKey(starts_at);
  // An end on the same day is shown as a time only, as for a talk from 9:00 to 10:00. A talk from
  // 23:00 to 1:00 gets the full date at its end too, so that it doesn't seem to end before it
  // starts. Without `ends_at` only the start appears.
  const end = ends_at && ` – ${(endsSameDay ? formatTimeOfDay : formatDateTime)(ends_at)}`;
  return (
    <div className="grid gap-1.5 lg:-mb-3">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs font-medium">
        {streaming && (
          <span className="flex items-center gap-1.5 text-danger">
            <RadioIcon size={14} />
            {t('conference.liveBadge')}
          </span>
        )}
        {!streaming && minutesReady && (
          <span className="flex items-center gap-1.5 text-success">
            <FileCheckIcon size={14} />
            {t('conference.minutesReady')}
          </span>
        )}
        <ConferenceOrganizerCredit name={organizerName} />
      </div>
      <PageHeader
        className="*:first:basis-96"
        title={title}
        description={
          <>
            <span className="whitespace-pre-line">{description}</span>
            <span className="mt-1.5 flex flex-wrap items-center gap-x-4 gap-y-1 text-sm wrap-anywhere text-muted">
              <time dateTime={starts_at} className="flex items-center gap-1.5">
                <ClockIcon size={14} />
                {formatDateTime(starts_at)}
                {end}
              </time>
              {location && (
                <span className="flex items-center gap-1.5">
                  <MapPinIcon size={14} className="shrink-0" />
                  {location}
                </span>
              )}
            </span>
          </>
        }
        actions={hasColumns && <ConferencePersonalPromo />}
      />
    </div>
  );
});
