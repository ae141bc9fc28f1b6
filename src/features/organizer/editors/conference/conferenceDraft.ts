import { normalizeName } from '#base/normalizeName.ts';
import { fromLocalTime, toLocalTime } from '#features/schedules/page/localTime.ts';
import { formatDateTime } from '#i18n/dates.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceFormValues } from '#models/conferences/forms.ts';
import { wholeAddress } from '../wholeAddress.ts';

/** The values of the conference form. Its times look like "2026-03-05T09:00", in the time zone of the device. */
export type ConferenceDraft = Required<ConferenceFormValues>;

export const draftOf = (conference: ConferenceRecord): ConferenceDraft => ({
  name: conference.name,
  description: conference.description,
  cover_image_url: conference.cover_image_url ?? '',
  website_url: conference.website_url ?? '',
  location: conference.location ?? '',
  time_zone: conference.time_zone,
  starts_on: toLocalTime(conference.starts_on),
  ends_on: toLocalTime(conference.ends_on),
  status: conference.status,
  organizer_display_name: conference.organizer_display_name ?? '',
});

/** Returns the values to save. Times that the user hasn't changed keep their seconds. */
export const formOfDraft = (
  draft: ConferenceDraft,
  { starts_on, ends_on }: ConferenceRecord,
): ConferenceFormValues => ({
  ...draft,
  name: normalizeName(draft.name),
  website_url: wholeAddress(draft.website_url),
  starts_on: fromLocalTime(draft.starts_on, starts_on),
  ends_on: fromLocalTime(draft.ends_on, ends_on),
});

/** Formats a time in the time zone of the conference. */
const timeThere = (local: string, { time_zone }: ConferenceDraft): string =>
  formatDateTime(fromLocalTime(local), { timeZone: time_zone || undefined });

/** Returns facts about the conference, for the AI that writes its description. */
export const contextOf = (draft: ConferenceDraft): string =>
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
