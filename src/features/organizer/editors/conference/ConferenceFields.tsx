/*
 * Renders the inputs for the data of a conference and keeps no state of its own. Each input shows
 * one value of the draft and reports a change that names only what it alters, for the parent to
 * merge. The start is the exception: changing it reports a new end along with it, so that the two
 * move together.
 */
import { EventTimes } from '#features/conference/EventTimes.tsx';
import { DateTimeField } from '#features/schedules/page/DateTimeField.tsx';
import { endMovedWith } from '#features/schedules/page/offeredTimes.ts';
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import type { ConferenceDraft } from './conferenceDraft.ts';
import { CoverImageField } from './CoverImageField.tsx';
import { TimeZoneField } from './TimeZoneField.tsx';

interface ConferenceFieldsProps {
  draft: ConferenceDraft;
  /**
   * Gets only the changed fields, so the receiver has to merge them into its draft and must not
   * replace the draft with them.
   */
  onChange: (changes: Partial<ConferenceDraft>) => void;
}

const usualTime = '09:00';

/** Edits the data of a conference, without its description. */
export function ConferenceFields({ draft, onChange }: ConferenceFieldsProps) {
  const { t } = useTranslation();
  // The pattern of the name asks for at least one character that isn't white space, because
  // `required` alone accepts a name made of spaces. When the start changes, `endMovedWith` needs
  // the old start as well as the new one, so it is called before the draft changes, and both dates
  // go out in one call. An empty start reaches the `from` of the end as undefined and not as an
  // empty string.
  return (
    <div className="grid gap-4">
      <h3 className="font-semibold">{t('conference.conferenceInfo')}</h3>
      <CoverImageField
        value={draft.cover_image_url}
        onChange={(cover_image_url) => onChange({ cover_image_url })}
      />
      <TextField
        required
        pattern=".*\S.*"
        label={t('conference.manage.conferenceName')}
        value={draft.name}
        onChange={({ target }) => onChange({ name: target.value })}
      />
      <TextField
        label={t('conference.manage.organizerName')}
        value={draft.organizer_display_name}
        onChange={({ target }) => onChange({ organizer_display_name: target.value })}
      />
      <TextField
        label={t('conference.manage.location')}
        value={draft.location}
        onChange={({ target }) => onChange({ location: target.value })}
      />
      <TextField
        inputMode="url"
        label={t('conference.manage.website')}
        value={draft.website_url}
        onChange={({ target }) => onChange({ website_url: target.value })}
      />
      <TimeZoneField value={draft.time_zone} onChange={(time_zone) => onChange({ time_zone })} />
      <DateTimeField
        clearable
        name="starts_on"
        label={t('conference.manage.startsOn')}
        value={draft.starts_on}
        usualTime={usualTime}
        onChange={(starts_on) =>
          onChange({
            starts_on,
            ends_on: endMovedWith(draft.ends_on, draft.starts_on, starts_on),
          })
        }
      />
      <DateTimeField
        clearable
        name="ends_on"
        label={t('conference.manage.endsOn')}
        value={draft.ends_on}
        usualTime={usualTime}
        from={draft.starts_on || undefined}
        onChange={(ends_on) => onChange({ ends_on })}
      />
      <EventTimes times={[draft.starts_on, draft.ends_on]} timeZone={draft.time_zone} />
    </div>
  );
}
