import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

type SessionSpeakers = Pick<ConferenceSessionRecord, 'speakers'>;

/** Returns the names of all speakers in the programme. The speakers of `session` come first. */
export function speakerNamesById(
  session: SessionSpeakers | undefined,
  programme: readonly SessionSpeakers[],
): Map<string, string> {
  const own = session?.speakers ?? [];
  const all = programme.flatMap(({ speakers }) => speakers);
  // For a repeated id, a `Map` keeps the first position and the last name. So the speakers of this session come first,
  // and have the names that this session gives them.
  return new Map(
    [...own, ...all, ...own].flatMap(({ speaker_id, name }) =>
      speaker_id ? [[speaker_id, name] as const] : [],
    ),
  );
}
