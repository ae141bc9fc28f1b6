import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { formatTimeOfDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { VenueStatus } from './venueStatus.ts';

/** What happens in a venue now, in words. */
export function useVenueStatusText() {
  const { t } = useTranslation();
  return ({ kind, session }: VenueStatus<ConferenceSessionRecord>): string => {
    if (kind === 'live') return t('conference.liveBadge');
    if (kind === 'next')
      return t('conference.venueNext', { time: formatTimeOfDay(session.starts_at) });
    return t(kind === 'ended' ? 'conference.venueEnded' : 'conference.venueWaiting');
  };
}
