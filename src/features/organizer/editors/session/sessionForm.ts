import { normalizeName } from '#base/normalizeName.ts';
import { parsePositiveIntegerParam } from '#features/conference/positiveInteger.ts';
import { fromLocalTime, toLocalTime } from '#features/schedules/page/localTime.ts';
import type { ConferenceSessionForm } from '#models/conferences/forms.ts';
import type {
  ConferenceSessionRecord,
  ConferenceSessionSpeakerRecord,
} from '#models/conferences/session.ts';

/** A session as its editor holds it, with its times as the fields of a form hold them. */
export type SessionDraft = Omit<Required<ConferenceSessionForm>, 'venue_id' | 'ends_at'> & {
  ends_at: string;
  venue_id?: number;
};

/** Whether an address asks for a new session, or for which one. Nothing where it names none. */
export const parseSessionTarget = (target: string): 'new' | number | undefined =>
  target === 'new' ? target : parsePositiveIntegerParam(target);

/** Where a session takes place from now on. The room that was named before is in another hall. */
export const inHall = (venue_id?: number) => ({ venue_id, room: '' });

/** What a new session begins with. */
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

/** What is sent of a draft; nothing as long as it has no title or no beginning. */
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

/** The speakers of all sessions, each once. Those who were typed in by hand are known to one session alone. */
export function sessionSpeakerPool(
  sessions: readonly Pick<ConferenceSessionRecord, 'speakers'>[],
): ConferenceSessionSpeakerRecord[] {
  const known = sessions.flatMap(({ speakers }) => speakers).filter(({ speaker_id }) => speaker_id);
  return [...new Map(known.map((speaker) => [speaker.speaker_id, speaker])).values()];
}
