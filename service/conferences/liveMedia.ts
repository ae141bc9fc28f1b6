import type { MessageInitShape } from '@bufbuild/protobuf';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  ConferenceCdnProvider,
  type ConferenceMediaAccessSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import type { Asked } from '../ground/asked.ts';
import { Refusal } from '../ground/refusal.ts';
import type { Store } from '../store.ts';

type Named = Pick<ConferenceBroadcast, 'broadcastId'>;

/** Holds the live picture of a broadcast in pieces. */
const folderOf = ({ broadcastId }: Named) => `public/conferences/live-${broadcastId}/`;

/** The list by which players find the pieces. */
export const pictureKey = (broadcast: Named) => `${folderOf(broadcast)}index.m3u8`;

export const endPicture = ({ objects }: Store, broadcast: Named) =>
  objects.deleteFolder(folderOf(broadcast));

/** How the live picture is played, and for who holds the session, where to send it. */
export function accessTo(
  { objects }: Store,
  { headers }: Asked,
  broadcast: ConferenceBroadcast | undefined,
  canPublish = false,
): MessageInitShape<typeof ConferenceMediaAccessSchema> {
  if (!broadcast?.live)
    throw new Refusal(409, 'CONFERENCE_MEDIA_NOT_LIVE', 'Nothing is broadcast here now');
  const { broadcastId } = broadcast;
  const key = pictureKey(broadcast);
  const { url, expiresAt } = objects.address(headers.host!, key);
  return {
    broadcastId,
    canPublish,
    expiresAt,
    cdnLive: {
      provider: ConferenceCdnProvider.VOLCENGINE,
      streamName: `broadcast-${broadcastId}`,
      pushEndpoints: canPublish
        ? [{ protocol: 'webtransport', url: objects.addressInFolder(headers.host!, key) }]
        : [],
      playEndpoints: [{ protocol: 'hls', url }],
      expiresAt,
    },
  };
}
