import { formatShortDateTime } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { VenueStatus } from './venueStatus.ts';

/** Returns the time of a session. If the session isn't today, the date is added. */
const timeOf = ({ starts_at }: ConferenceSessionRecord): string =>
  isoDayKey(starts_at) === isoDayKey(new Date())
    ? formatTimeOfDay(starts_at)
    : formatShortDateTime(starts_at);

/** Returns a function that describes the current status of a venue. */
export function useVenueStatusText() {
  const { t } = useTranslation();
  return ({ kind, session }: VenueStatus<ConferenceSessionRecord>): string => {
    if (kind === 'live') return t('conference.liveBadge');
    if (kind === 'next') return t('conference.venueNext', { time: timeOf(session) });
    return t(kind === 'ended' ? 'conference.venueEnded' : 'conference.venueWaiting');
  };
}
