/*
 * Reads the whole list of a session's broadcasts, up to 100 per request, and orders it only when
 * all pages are in, since one page alone can't settle the order.
 */
import {
  conferenceBroadcastOrder,
  type NumberedBroadcast,
} from '#features/conference/broadcastOrder.ts';
import { ownBroadcastApi } from '#records/conferences/api.ts';
import type { ConferenceBroadcastRecord } from '#records/conferences/broadcast.ts';
import type { ConferenceSessionIds } from '#records/conferences/target.ts';
import { collectAllPages } from '#transport/calls/pages.ts';

/**
 * The record in the numbered form that `conferenceBroadcastOrder` returns.
 */
export type OwnBroadcast = NumberedBroadcast<ConferenceBroadcastRecord>;

/** All broadcasts of a session, the newest first. */
export const readOwnBroadcasts = async ({
  conference_id,
  session_id,
}: ConferenceSessionIds): Promise<OwnBroadcast[]> =>
  conferenceBroadcastOrder(
    await collectAllPages((page_token) =>
      ownBroadcastApi.listOrganizerConferenceSessionBroadcasts(conference_id, session_id, {
        limit: 100,
        page_token,
      }),
    ),
  );
