/*
 * Renders one button for each venue, preceded by a button for all venues if there are several. The
 * status of a venue is worked out from its own sessions, while the button for all venues shows the
 * total count. The rail keeps no state: the parent passes the chosen id and learns of a new choice
 * through the callback.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { LayoutGridIcon, MapPinIcon, RadioIcon } from '#ui/icons/icons.ts';
import { useVenueStatusText } from '../useVenueStatusText.ts';
import { conferenceVenueStatus } from '../venueStatus.ts';

interface ConferenceVenueRailProps {
  venues: ConferenceVenueRecord[];
  /** Sessions in all venues. */
  sessions: ConferenceSessionRecord[];
  /** Number of all sessions, including those that aren't loaded yet. */
  total: number;
  /**
   * Missing if no single venue is chosen, which marks the button for all venues.
   */
  chosen?: number;
  /** Called without an id if the user chooses all venues. */
  onChoose: (venueId?: number) => void;
}

interface VenueProps {
  icon: ReactNode;
  name: string;
  status: string;
  location?: string;
  active: boolean;
  live?: boolean;
  onChoose: () => void;
}

/**
 * A venue that isn't live gets no `data-live` attribute at all. React would write a plain false as
 * the text `false`, and a selector that only tests for the attribute would match it.
 */
const Venue = ({ icon, name, status, location, active, live = false, onChoose }: VenueProps) => (
  <button
    type="button"
    aria-pressed={active}
    data-live={live || undefined}
    className="vl-conference-venue"
    onClick={onChoose}
  >
    {icon}
    <span className="min-w-0">
      <b>{name}</b>
      <small>
        <span>{status}</span>
        {location && ` · ${location}`}
      </small>
    </span>
  </button>
);

/** Lists the venues of a conference with their current status, and lets the user choose one. */
export function ConferenceVenueRail({
  venues,
  sessions,
  total,
  chosen,
  onChoose,
}: ConferenceVenueRailProps) {
  const { t } = useTranslation();
  const statusText = useVenueStatusText();
  if (venues.length === 0) return null;
  // A single venue needs no button for all venues. It takes over that role: it is marked even
  // without a choice, and a click on it reports no id.
  const several = venues.length > 1;
  return (
    <>
      <h3 className="sr-only">{t('conference.subvenues')}</h3>
      <nav aria-label={t('conference.chooseVenue')} className="vl-conference-venues">
        {several && (
          <Venue
            icon={<LayoutGridIcon size={16} />}
            name={t('conference.allVenues')}
            status={t('conference.sessionCount', { n: total })}
            active={!chosen}
            onChoose={() => onChoose()}
          />
        )}
        {venues.map(({ venue_id, name, location }) => {
          // The sessions must not be filtered by the chosen venue beforehand, or the other venues
          // would get their status from an empty list. With venues 7 and 8 and 8 chosen, both
          // still get a status from their own sessions, only 8 is marked, and a click on 7 reports
          // 7.
          const status = conferenceVenueStatus(
            sessions.filter((session) => session.venue_id === venue_id),
          );
          const live = status.kind === 'live';
          const Icon = live ? RadioIcon : MapPinIcon;
          return (
            <Venue
              key={venue_id}
              icon={<Icon size={16} />}
              name={name}
              status={statusText(status)}
              location={location}
              live={live}
              active={venue_id === chosen || (!several && !chosen)}
              onChoose={() => onChoose(several ? venue_id : undefined)}
            />
          );
        })}
      </nav>
    </>
  );
}
