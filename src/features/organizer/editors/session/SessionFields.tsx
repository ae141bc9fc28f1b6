/*
 * Lays out the inputs for a session's title, times, place, track, description and speakers. The
 * values come from `draft`, and each edit goes to `onChange` as a partial draft, so the parent has
 * to merge it and pass the result back. The place depends on whether there are venues, and the
 * choice of known speakers on who is already in the draft.
 */
import { EventTimes } from '#features/conference/EventTimes.tsx';
import { DateTimeField } from '#features/schedules/page/DateTimeField.tsx';
import { useStartAndEnd } from '#features/schedules/page/useStartAndEnd.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { inVenue, type SessionDraft } from './sessionForm.ts';
import { SessionSpeakersEditor } from './SessionSpeakersEditor.tsx';

interface SessionFieldsProps {
  draft: SessionDraft;
  /** The time zone of the conference. */
  timeZone: string;
  /** The first day of the conference. Undefined if that day is in the past. */
  firstDay?: string;
  venues: ConferenceVenueRecord[];
  /** The speakers of other sessions in this conference. */
  pool: ConferenceSessionSpeakerRecord[];
  /**
   * Gets only the fields that change. Start and end may arrive together in one call.
   */
  onChange: (changes: Partial<SessionDraft>) => void;
}

const usualTime = '09:00';

/** Selects the venue of a session. If the conference has no venues, the user enters a room instead. */
function PlaceField({
  draft,
  venues,
  onChange,
}: Pick<SessionFieldsProps, 'draft' | 'venues' | 'onChange'>) {
  const { t } = useTranslation();
  if (venues.length === 0)
    return (
      <TextField
        label={t('conference.manage.room')}
        value={draft.room}
        onChange={({ target }) => onChange({ room: target.value })}
      />
    );
  // The empty string stands for no venue. `Number('')` is 0, which `||` turns into undefined,
  // while "12" becomes the id 12.
  return (
    <SelectField
      label={t('conference.manage.selectVenue')}
      value={String(draft.venue_id ?? '')}
      options={[
        { value: '', label: t('conference.manage.unassignedVenue') },
        ...venues.map(({ venue_id, name }) => ({ value: String(venue_id), label: name })),
      ]}
      onChange={(id) => onChange(inVenue(Number(id) || undefined))}
    />
  );
}

/** Lets the organizer add a speaker of another session. */
function ReuseSpeaker({
  draft,
  pool,
  onChange,
}: Pick<SessionFieldsProps, 'draft' | 'pool' | 'onChange'>) {
  const { t } = useTranslation();
  // A speaker who is already in the draft isn't offered again, which prevents duplicates. The
  // options use `speaker_id` as their value, so the speakers in `pool` need one.
  const used = new Set(draft.speakers.map(({ speaker_id }) => speaker_id));
  const others = pool.filter(({ speaker_id }) => !used.has(speaker_id));
  if (others.length === 0) return null;
  const label = t('conference.manage.reuseSpeaker');
  // The value stays empty, so the field works like a menu: after a choice it shows its label
  // again, and the chosen speaker disappears from the options.
  return (
    <SelectField
      aria-label={label}
      value=""
      options={[
        { value: '', label },
        ...others.map(({ speaker_id, name, affiliation }) => ({
          value: speaker_id!,
          label: [name, affiliation].filter(Boolean).join(' · '),
        })),
      ]}
      onChange={(id) => {
        // The empty option matches no speaker, so choosing it changes nothing. The speaker is
        // copied, which keeps the entry in the draft a separate object from the one in `pool`.
        const speaker = others.find(({ speaker_id }) => speaker_id === id);
        if (speaker) onChange({ speakers: [...draft.speakers, { ...speaker }] });
      }}
    />
  );
}

export function SessionFields({
  draft,
  timeZone,
  firstDay,
  venues,
  pool,
  onChange,
}: SessionFieldsProps) {
  const { t } = useTranslation();
  // For `2030-05-01T10:30` this is `10:30`. It is undefined if no start has been chosen, and
  // `usualTime` is then used for the end as well.
  const [, startTime] = draft.starts_at.split('T');
  // Both times go out in one change, so the draft never holds a new start beside an outdated end
  // when the hook alters both.
  const { startField, changeEnd } = useStartAndEnd(
    [draft.starts_at, draft.ends_at],
    (starts_at, ends_at) => onChange({ starts_at, ends_at }),
  );
  // `required` alone would accept a title made of spaces, so the pattern asks for at least one
  // other character. The end can't be chosen from before the start once the start has a time;
  // until then, the first day of the conference is the limit. The box around `EventTimes` hides
  // itself when empty, as it would otherwise leave a gap in the grid.
  return (
    <>
      <TextField
        autoFocus={!draft.title}
        required
        pattern=".*\S.*"
        label={t('conference.manage.title')}
        value={draft.title}
        onChange={({ target }) => onChange({ title: target.value })}
      />
      <div className="grid gap-4 sm:grid-cols-2">
        <DateTimeField
          required
          name="starts_at"
          label={t('conference.manage.startsAt')}
          value={draft.starts_at}
          usualTime={usualTime}
          from={firstDay}
          {...startField}
        />
        <DateTimeField
          clearable
          name="ends_at"
          label={t('conference.manage.endsAt')}
          value={draft.ends_at}
          usualTime={startTime || usualTime}
          from={startTime ? draft.starts_at : firstDay}
          onChange={changeEnd}
        />
        <div className="empty:hidden sm:col-span-2">
          <EventTimes times={[draft.starts_at, draft.ends_at]} timeZone={timeZone} />
        </div>
        <PlaceField draft={draft} venues={venues} onChange={onChange} />
        <TextField
          label={t('conference.manage.track')}
          value={draft.track}
          onChange={({ target }) => onChange({ track: target.value })}
        />
      </div>
      <TextArea
        rows={4}
        label={t('conference.manage.description')}
        value={draft.description}
        onChange={({ target }) => onChange({ description: target.value })}
      />
      <PageSection title={t('conference.manage.speakers')}>
        <ReuseSpeaker draft={draft} pool={pool} onChange={onChange} />
        <SessionSpeakersEditor
          speakers={draft.speakers}
          onChange={(speakers) => onChange({ speakers })}
        />
      </PageSection>
    </>
  );
}
