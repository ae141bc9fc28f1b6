/*
 * Shows the fields of one venue and sends them to the organizer's actions, either as a new venue
 * or as an update. The values start from the venue's record, or empty, and live in the shared
 * form, whose submit runs the save step below. That step settles the slug first, because the slug
 * decides between creating and updating. A failed save leaves the form open with its values.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { randomUuid } from '#base/random.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { ManageProps } from './manageActions.ts';
import { venueFormFromRecord } from './venueForm.ts';

interface VenueFormProps {
  manage: ManageProps;
  /** Undefined for a new venue. */
  venue?: ConferenceVenueRecord;
  onClose: () => void;
}

const lastPosition = 9999;

/** Edits a venue. The form closes after the venue has been saved. */
export function VenueForm({ manage, venue, onClose }: VenueFormProps) {
  const { t } = useTranslation();
  const { venues, pending, onCreateVenue, onUpdateVenue } = manage;
  // True while any change in the workspace is being saved, not just this venue's: '7:publish'
  // counts too.
  const saving = pending !== '';
  /** The idempotency key, which is the same for each attempt to create this venue. */
  const [key] = useState(randomUuid);
  const { form, change, submit } = useSharedForm(venueFormFromRecord(venue), venue?.etag, [
    'name',
    'location',
    'cover_image_url',
    'description',
  ]);
  // Used for the check and for the saved record, while the field keeps showing the text as typed.
  const name = normalizeName(form.name);

  async function saveForm(): Promise<boolean> {
    if (!name || saving) return false;
    // An existing slug is kept. Otherwise it comes from the key, so a key that starts with
    // 3f2a91c0 gives venue-3f2a91c0. The key stays the same while the form is mounted, so a second
    // attempt looks for the same slug.
    const slug = venue?.slug || form.slug || `venue-${key.slice(0, 8)}`;
    // The name and slug come after the spread so that they replace the form's raw values.
    const newVenue = { ...form, name, slug };
    // An earlier attempt may have created the venue although its response was lost.
    const made = venue ?? venues.find((each) => each.slug === slug);
    const isSaved = await (made ? onUpdateVenue(made, newVenue) : onCreateVenue(newVenue, key));
    // Closing only after success keeps the typed values for another attempt.
    if (isSaved) onClose();
    return isSaved;
  }
  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <TextField
        data-autofocus
        label={t('conference.manage.venueName')}
        value={form.name}
        onChange={({ target }) => change({ name: target.value })}
      />
      <div className="grid gap-4 sm:grid-cols-[minmax(0,1fr)_7rem]">
        <TextField
          label={t('conference.manage.venueLocation')}
          value={form.location}
          onChange={({ target }) => change({ location: target.value })}
        />
        <TextField
          type="number"
          min={0}
          max={lastPosition}
          label={t('conference.manage.venueOrder')}
          placeholder="0"
          value={form.sort_order || ''}
          onChange={({ target }) => change({ sort_order: Number(target.value) || 0 })}
        />
      </div>
      <TextField
        type="text"
        inputMode="url"
        label={t('conference.manage.coverUrl')}
        value={form.cover_image_url}
        onChange={({ target }) => change({ cover_image_url: target.value })}
      />
      <TextArea
        rows={2}
        label={t('conference.manage.venueDescription')}
        value={form.description}
        onChange={({ target }) => change({ description: target.value })}
      />
      <Checkbox checked={form.published} onChange={(published) => change({ published })}>
        {t('conference.manage.publishVenue')}
      </Checkbox>
      <SheetActions busy={saving} disabled={!name} onCancel={onClose} />
    </Form>
  );
}
