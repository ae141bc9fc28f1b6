import { collectAllPages } from '#transport/calls/pages.ts';
import { organizerBroadcastApi } from './api.ts';
import type { ConferenceBroadcastRecord } from './broadcast.ts';
import { conferenceBroadcastOrder, type NumberedBroadcast } from './broadcastOrder.ts';
import type { ConferenceSessionIds } from './target.ts';

export type OwnBroadcast = NumberedBroadcast<ConferenceBroadcastRecord>;

/** Loads all broadcasts of a session, newest first. */
export const readOrganizerBroadcasts = async ({
  conference_id,
  session_id,
}: ConferenceSessionIds): Promise<OwnBroadcast[]> =>
  conferenceBroadcastOrder(
    await collectAllPages((page_token) =>
      organizerBroadcastApi.listOrganizerConferenceSessionBroadcasts(conference_id, session_id, {
        limit: 100,
        page_token,
      }),
    ),
  );
