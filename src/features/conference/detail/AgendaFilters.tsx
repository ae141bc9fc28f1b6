/*
 * Draws the controls that narrow down a conference's programme, without holding any state of its
 * own. What is chosen comes from `detail`, and each click or input goes back through its setters,
 * so the pressed buttons follow once `detail` changes.
 */
import { formatMonthDay } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { AddressSearchField } from '../AddressSearchField.tsx';
import type { ConferenceDetail } from './useConferenceDetail.ts';

/** Chooses what the programme shows: a day, a track, and words that a session must hold. */
export function AgendaFilters({ detail }: { detail: ConferenceDetail }) {
  const { t } = useTranslation();
  const { days, day, selectDay, tracks, track, selectTrack, search, setSearch } = detail;
  // A single day leaves nothing to choose, so its button is left out. The empty name put before
  // the tracks stands for all of them: it is pressed while `track` is empty, and choosing it calls
  // `selectTrack('')`.
  return (
    <div className="vl-conference-filters">
      {days.length > 1 && (
        <div className="vl-conference-days">
          {days.map(({ key, date }, index) => (
            <button
              key={key}
              type="button"
              aria-pressed={key === day?.key}
              onClick={() => selectDay(key)}
            >
              <small>{t('conference.dayIndex', { n: index + 1 })}</small>
              <b>{formatMonthDay(date)}</b>
            </button>
          ))}
        </div>
      )}
      {tracks.length > 0 && (
        <div className="vl-conference-tracks">
          {['', ...tracks].map((name) => (
            <button
              key={name}
              type="button"
              aria-pressed={name === track}
              onClick={() => selectTrack(name)}
            >
              {name || t('conference.allTracks')}
            </button>
          ))}
        </div>
      )}
      <AddressSearchField
        label={t('timeline.searchPlaceholder')}
        value={search}
        onChange={setSearch}
        className="vl-conference-search"
      />
    </div>
  );
}
