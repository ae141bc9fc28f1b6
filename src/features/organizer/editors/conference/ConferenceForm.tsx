import { EventTimes } from '#features/conference/EventTimes.tsx';
import { useReducer, useState } from 'react';
import { parseConferenceFrontMatter } from '#features/conference/guests/frontMatter.ts';
import { DateTimeField } from '#features/schedules/page/DateTimeField.tsx';
import { endMovedWith } from '#features/schedules/page/offeredTimes.ts';
import {
  endsBeforeStart,
  fromLocalTime,
  sayLocalTime,
} from '#features/schedules/page/localTime.ts';
import { conferenceEditingApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { KeyedSave } from '../../useKeyedSaving.ts';
import { ConflictReload } from '../ConflictReload.tsx';
import { useEditorSaving } from '../useEditorSaving.ts';
import { PicturesBeingStored } from '../usePictureUpload.ts';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { type ConferenceDraft, draftOf, formOfDraft } from './conferenceDraft.ts';
import { CoverImageField } from './CoverImageField.tsx';
import { ConferenceMarkdownField } from './ConferenceMarkdownField.tsx';
import { mergeDescriptions } from './mergeDescriptions.ts';
import { TimeZoneField } from './TimeZoneField.tsx';

interface ConferenceFormProps {
  conference: ConferenceRecord;
  pending: string;
  save: KeyedSave;
  /** Loads the conference again. */
  onChanged: () => Promise<void>;
  onClose: () => void;
}

const usualTime = '09:00';
const fieldMergers = {
  starts_on: { describe: sayLocalTime },
  ends_on: { describe: sayLocalTime },
  description: {
    merge: mergeDescriptions,
    describe(description: string) {
      const { editable, label, guests, body } = parseConferenceFrontMatter(description);
      return editable ? [label, ...guests, body] : description;
    },
  },
};

/** Formats a time in the time zone of the conference. */
const timeThere = (local: string, { time_zone }: ConferenceDraft): string =>
  formatDateTime(fromLocalTime(local), { timeZone: time_zone || undefined });

const contextOf = (draft: ConferenceDraft): string =>
  [
    draft.name,
    draft.organizer_display_name,
    draft.location,
    timeThere(draft.starts_on, draft),
    timeThere(draft.ends_on, draft),
    draft.time_zone,
  ]
    .filter(Boolean)
    .join('\n');

export function ConferenceForm({
  conference,
  pending,
  save,
  onChanged,
  onClose,
}: ConferenceFormProps) {
  const { t } = useTranslation();
  const { conference_id, etag } = conference;
  const { form: draft, change, submit } = useSharedForm(draftOf(conference), etag, fieldMergers);
  const { isConflict, run, reload } = useEditorSaving(save, onChanged, etag);
  const [refused, setRefused] = useState<ServerFieldError>();
  const [storing, countStored] = useReducer((count: number, more: number) => count + more, 0);

  async function saveForm(): Promise<boolean> {
    const newForm = formOfDraft(draft, conference);
    if (endsBeforeStart(newForm.starts_on, newForm.ends_on)) {
      setRefused({ name: 'ends_on', reason: t('schedule.endAfterStart') });
      return false;
    }
    const isSaved = await run('save', t('common.saveFailed'), async () => {
      await conferenceEditingApi.updateConference(conference_id, newForm, etag);
      await onChanged();
    });
    if (isSaved) onClose();
    return isSaved;
  }

  return (
    <Form className="grid gap-5" refused={refused} onSubmit={() => submit(saveForm)}>
      <PicturesBeingStored value={countStored}>
        <div className="grid items-start gap-x-8 gap-y-6 lg:grid-cols-[21rem_minmax(0,1fr)]">
          <div className="grid gap-4">
            <h3 className="font-semibold">{t('conference.conferenceInfo')}</h3>
            <CoverImageField
              value={draft.cover_image_url}
              onChange={(cover_image_url) => change({ cover_image_url })}
            />
            <TextField
              required
              pattern=".*\S.*"
              label={t('conference.manage.conferenceName')}
              value={draft.name}
              onChange={({ target }) => change({ name: target.value })}
            />
            <TextField
              label={t('conference.manage.organizerName')}
              value={draft.organizer_display_name}
              onChange={({ target }) => change({ organizer_display_name: target.value })}
            />
            <TextField
              label={t('conference.manage.location')}
              value={draft.location}
              onChange={({ target }) => change({ location: target.value })}
            />
            <TextField
              inputMode="url"
              label={t('conference.manage.website')}
              value={draft.website_url}
              onChange={({ target }) => change({ website_url: target.value })}
            />
            <TimeZoneField
              value={draft.time_zone}
              onChange={(time_zone) => change({ time_zone })}
            />
            <DateTimeField
              clearable
              name="starts_on"
              label={t('conference.manage.startsOn')}
              value={draft.starts_on}
              usualTime={usualTime}
              onChange={(starts_on) =>
                change({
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
              onChange={(ends_on) => change({ ends_on })}
            />
            <EventTimes times={[draft.starts_on, draft.ends_on]} timeZone={draft.time_zone} />
          </div>
          <ConferenceMarkdownField
            conferenceId={conference_id}
            context={contextOf(draft)}
            value={draft.description}
            onChange={(description) => change({ description })}
          />
        </div>
      </PicturesBeingStored>
      <div className="vl-sheet-foot grid gap-3">
        {isConflict && <ConflictReload disabled={pending !== ''} onReload={() => void reload()} />}
        <SheetActions
          busy={pending === 'save'}
          // A picture that is still being uploaded would not be saved.
          disabled={storing > 0 || (pending !== '' && pending !== 'save')}
          onCancel={onClose}
        />
      </div>
    </Form>
  );
}
