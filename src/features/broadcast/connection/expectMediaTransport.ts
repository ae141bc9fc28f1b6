import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import { findPush } from '../push/findPush.ts';

/** Throws if this browser can send by none of the transports that the service offers. */
export async function expectMediaTransport({
  cdn_live,
  livekit,
}: ConferenceMediaAccessRecord): Promise<void> {
  try {
    if (cdn_live) return void (await findPush(cdn_live.push_endpoints));
  } catch (failure) {
    if (!(failure instanceof PushUnsupportedError && livekit)) throw failure;
  }
  const isRoomSupported = livekit && (await import('livekit-client')).isBrowserSupported();
  if (!isRoomSupported) throw new PushUnsupportedError();
}
