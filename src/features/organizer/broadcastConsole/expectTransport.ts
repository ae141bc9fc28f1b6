import { expectMediaTransport } from '#features/broadcast/connection/expectMediaTransport.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { explainConnection } from './broadcastOutput.ts';
import type { OpenedBroadcast } from './openedBroadcast.ts';

/**
 * Throws if this device has no way to send the broadcast that another device is sending now. Doesn't throw if the
 * service refuses the request, because then the answer is unknown.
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
