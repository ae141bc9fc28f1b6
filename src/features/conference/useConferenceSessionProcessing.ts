import { conferenceApi, organizerBroadcastApi } from '#models/conferences/api.ts';
import { conferenceBroadcastOrder } from '#models/conferences/broadcastOrder.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** The audience loads a conference by its slug, an organizer by its id. */
type Conference = { slug: string } | { conferenceId: number };

function listBroadcasts(conference: Conference, sessionId: number) {
  const page = { limit: 20 };
  return 'slug' in conference
    ? conferenceApi.listConferenceSessionBroadcasts(conference.slug, sessionId, page)
    : organizerBroadcastApi.listOrganizerConferenceSessionBroadcasts(
        conference.conferenceId,
        sessionId,
        page,
      );
}

async function isProcessing(conference: Conference, sessionId: number): Promise<boolean> {
  try {
    const { items } = await listBroadcasts(conference, sessionId);
    const newest = conferenceBroadcastOrder(items).map(({ broadcast }) => broadcast);
    const shown = newest.find(({ current }) => current) ?? items[0];
    return shown?.ended_at !== undefined;
  } catch {
    return false;
  }
}

const intervalMs = 10_000;
const none: ReadonlySet<number> = new Set();

/**
 * Returns the ids of sessions that still count as live although their broadcast has ended. The service is writing their
 * summaries.
 */
export function useConferenceSessionProcessing(
  sessions: readonly Pick<ConferenceSessionRecord, 'session_id' | 'live'>[],
  conference: Conference,
): ReadonlySet<number> {
  const live = sessions.filter((session) => session.live).map(({ session_id }) => session_id);
  const name = 'slug' in conference ? conference.slug : conference.conferenceId;
  const { value = none, refresh } = useLoaded(name, async (): Promise<ReadonlySet<number>> => {
    const ended = await Promise.all(live.map((id) => isProcessing(conference, id)));
    return new Set(live.filter((_, index) => ended[index]));
  });
  useOnChange(live.join(), refresh);
  // The session itself doesn't change when its broadcast ends, so check its broadcasts regularly.
  usePolling(() => (live.length > 0 ? intervalMs : undefined), refresh);
  return value;
}
