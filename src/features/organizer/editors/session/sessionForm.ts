import { normalizeName } from '#base/normalizeName.ts';
import { parsePositiveIntegerParam } from '#features/conference/positiveInteger.ts';
import { fromLocalTime, toLocalTime } from '#features/schedules/page/localTime.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionForm } from '#models/conferences/forms.ts';
import type {
  ConferenceSessionRecord,
  ConferenceSessionSpeakerRecord,
} from '#models/conferences/session.ts';

/** The values of the session form. Its times have the format of the form's date fields. */
export type SessionDraft = Omit<Required<ConferenceSessionForm>, 'venue_id' | 'ends_at'> & {
  ends_at: string;
  venue_id?: number;
};

/** Returns "new" or the id of a session. Undefined if the text is neither. */
export const parseSessionTarget = (target: string): 'new' | number | undefined =>
  target === 'new' ? target : parsePositiveIntegerParam(target);

/** Returns the changes that move a session to a venue. The room is cleared, because it belongs to the old venue. */
export const inVenue = (venue_id?: number) => ({ venue_id, room: '' });

/** The initial values of a new session. */
interface FirstChoices {
  time_zone: string;
  venue_id?: number;
}

export function draftOf(
  session: ConferenceSessionRecord | undefined,
  first: FirstChoices,
): SessionDraft {
  const {
    title = '',
    description = '',
    track = '',
    room = '',
    speakers = [],
    starts_at,
    ends_at,
    time_zone = '',
    status = 'scheduled',
    venue_id,
  }: Partial<ConferenceSessionRecord> = session ?? first;
  return {
    title,
    description,
    track,
    room,
    speakers,
    starts_at: toLocalTime(starts_at),
    ends_at: toLocalTime(ends_at),
    time_zone,
    status,
    venue_id,
  };
}

/** Returns the data to send to the service. Undefined if the title or the start is missing. */
export function formOfDraft(
  draft: SessionDraft,
  session?: ConferenceSessionRecord,
): ConferenceSessionForm | undefined {
  const title = normalizeName(draft.title);
  const starts_at = fromLocalTime(draft.starts_at, session?.starts_at);
  if (!title || !starts_at) return undefined;
  return {
    ...draft,
    title,
    speakers: draft.speakers.filter(({ name }) => normalizeName(name)),
    starts_at,
    ends_at: fromLocalTime(draft.ends_at, session?.ends_at),
  };
}

/** Returns the first day of the conference, such as "2026-03-05". Undefined if the conference has begun. */
export const firstDayAhead = ({
  starts_on = '',
  time_zone,
}: Pick<ConferenceRecord, 'starts_on' | 'time_zone'>): string | undefined =>
  Date.parse(starts_on) > Date.now() ? isoDayKey(starts_on, time_zone || undefined) : undefined;

/** Returns the speakers of all sessions without duplicates. Speakers that were typed in have no id and are left out. */
export function sessionSpeakerPool(
  sessions: readonly Pick<ConferenceSessionRecord, 'speakers'>[],
): ConferenceSessionSpeakerRecord[] {
  const known = sessions.flatMap(({ speakers }) => speakers).filter(({ speaker_id }) => speaker_id);
  return [...new Map(known.map((speaker) => [speaker.speaker_id, speaker])).values()];
}
