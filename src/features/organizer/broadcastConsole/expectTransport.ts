import { expectMediaTransport } from '#features/broadcast/connection/expectMediaTransport.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { explainConnection } from './broadcastOutput.ts';
import type { OpenedBroadcast } from './openedBroadcast.ts';

/**
 * Throws if this device can't connect to the audience of the broadcast. If the service refuses access, the connection
 * isn't checked.
 */
export async function expectTransport({
  conference_id,
  session_id,
  broadcast_id,
}: OpenedBroadcast): Promise<void> {
  const access = await organizerBroadcastApi
    .joinOrganizerConferenceSessionMedia(conference_id, session_id, broadcast_id)
    .catch((failure: unknown) => {
      if (!isRefusal(failure)) throw failure;
    });
  if (access) await expectMediaTransport(access).catch(explainConnection);
}
