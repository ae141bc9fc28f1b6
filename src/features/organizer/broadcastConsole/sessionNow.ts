import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceSessionIds } from '#models/conferences/target.ts';
import { collectAllPages } from '#transport/calls/pages.ts';

interface SessionNow {
  title: string;
  /** Everybody can open its page. */
  isPublic: boolean;
}

/** What colleagues have made of a session since its broadcast began. Nothing where it is gone. */
export async function readSessionNow({
  conference_id,
  session_id,
}: ConferenceSessionIds): Promise<SessionNow | undefined> {
  const { conference } = await organizerApi.getOrganizerConference(conference_id);
  const sessions = await collectAllPages((page_token) =>
    programmeApi.listOrganizerConferenceSessions(conference_id, { limit: 100, page_token }),
  );
  const session = sessions.find((each) => each.session_id === session_id);
  if (!session) return undefined;
  const { title, published } = session;
  return { title, isPublic: published && conference.status === 'published' };
}
