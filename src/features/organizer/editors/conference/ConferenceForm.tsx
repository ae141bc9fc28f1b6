/*
 * Holds the draft of a conference from the first edit to the saved record. Both columns report
 * partial changes to the same `change`. Submitting leads through `submit` to `saveForm`, which
 * checks the dates, sends the draft with the etag, has the conference loaded again and only then
 * closes the window. Pictures that are being uploaded are counted through a context, and saving is
 * disabled until the count is back at zero.
 */
import { useReducer, useState } from 'react';
import { endsBeforeStart } from '#features/schedules/page/localTime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceEditingApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { KeyedSave } from '../../useKeyedSaving.ts';
import { ConflictReload } from '../ConflictReload.tsx';
import { useEditorSaving } from '../useEditorSaving.ts';
import { PicturesBeingStored } from '../usePictureUpload.ts';
import { contextOf, draftOf, formOfDraft } from './conferenceDraft.ts';
import { ConferenceFields } from './ConferenceFields.tsx';
import { ConferenceMarkdownField } from './ConferenceMarkdownField.tsx';

interface ConferenceFormProps {
  conference: ConferenceRecord;
  pending: string;
  save: KeyedSave;
  /** Loads the conference again. */
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/**
 * The fields of the draft that hold free text. The dates, the time zone and the cover are not
 * among them. `as const` keeps the literal names in the type.
 */
const texts = ['name', 'organizer_display_name', 'location', 'website_url', 'description'] as const;

/** Edits the data and the description of a conference. */
export function ConferenceForm({
  conference,
  pending,
  save,
  onChanged,
  onClose,
}: ConferenceFormProps) {
  const { t } = useTranslation();
  // The etag stands for the version being edited. The shared form, the saving and the request all
  // get this same value, so they have to keep referring to one version.
  const { conference_id, etag } = conference;
  const { form: draft, change, submit } = useSharedForm(draftOf(conference), etag, texts);
  const { isConflict, run, reload } = useEditorSaving(save, onChanged, etag);
  const [refused, setRefused] = useState<ServerFieldError>();
  // A sum and not a flag, because uploads can overlap. After the changes +1, +1 and -1, the count
  // is 1 and saving is still disabled, whereas a flag would already have been cleared by the first
  // upload to end.
  const [runningUploads, countUploads] = useReducer(
    (count: number, more: number) => count + more,
    0,
  );

  // Resolves with whether the form has been saved. It is false both for refused dates and for a
  // failed request, and the window stays open in either case.
  async function saveForm(): Promise<boolean> {
    const newForm = formOfDraft(draft, conference);
    // Checked before anything is sent. The reason is attached to `ends_on`, the name of the field
    // for the end, so the form can show it there.
    if (endsBeforeStart(newForm.starts_on, newForm.ends_on)) {
      setRefused({ name: 'ends_on', reason: t('schedule.endAfterStart') });
      return false;
    }
    // Loading the conference again is part of the same run, so the window closes only after the
    // new data has been asked for and has arrived.
    const isSaved = await run('save', t('common.saveFailed'), async () => {
      await conferenceEditingApi.updateConference(conference_id, newForm, etag);
      await onChanged();
    });
    if (isSaved) onClose();
    return isSaved;
  }

  return (
    <Form className="grid gap-5" refused={refused} onSubmit={() => submit(saveForm)}>
      <PicturesBeingStored value={countUploads}>
        <div className="grid items-start gap-x-8 gap-y-6 lg:grid-cols-[21rem_minmax(0,1fr)]">
          <ConferenceFields draft={draft} onChange={change} />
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
          disabled={runningUploads > 0 || (pending !== '' && pending !== 'save')}
          onCancel={onClose}
        />
      </div>
    </Form>
  );
}
