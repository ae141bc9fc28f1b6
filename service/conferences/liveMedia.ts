import type { MessageInitShape } from '@bufbuild/protobuf';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  ConferenceCdnProvider,
  type ConferenceMediaAccessSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { HttpError } from '../core/httpError.ts';
import type { Store } from '../store.ts';

type Named = Pick<ConferenceBroadcast, 'broadcastId'>;

/** Under this grant, an address is good as long as everybody may see the broadcast. */
export const audienceGrant = ({ broadcastId }: Named) => `audience ${broadcastId}`;

export function isAudienceGranted({ collections }: Store, id: string): boolean {
  const { broadcasts, sessions, conferences } = collections;
  const [found] = broadcasts.with({ broadcastId: BigInt(id) });
  const session = found && sessions.find(found.uid, found.item.sessionId);
  const conference = session && conferences.find(found.uid, session.conferenceId);
  return session?.published === true && conference?.status === ConferenceStatus.PUBLISHED;
}

/** Holds the live picture of a broadcast in pieces. Only who is told its name finds it. */
const folderOf = ({ state }: Store, broadcast: Named) =>
  `granted/${audienceGrant(broadcast)}/${state.sign('live picture', String(broadcast.broadcastId))}/`;

/** The list by which players find the pieces. */
export const pictureKey = (store: Store, broadcast: Named) =>
  `${folderOf(store, broadcast)}index.m3u8`;

export const endPicture = (store: Store, broadcast: Named) =>
  store.objects.deleteFolder(folderOf(store, broadcast));

/** How the live picture is played, and for who holds the session, where to send it under a grant. */
export function accessTo(
  store: Store,
  { headers }: ApiRequest,
  broadcast: ConferenceBroadcast | undefined,
  grant?: string,
): MessageInitShape<typeof ConferenceMediaAccessSchema> {
  if (!broadcast?.live)
    throw new HttpError(409, 'CONFERENCE_MEDIA_NOT_LIVE', 'Nothing is broadcast here now');
  const { broadcastId } = broadcast;
  const canPublish = grant !== undefined;
  const { objects } = store;
  const key = pictureKey(store, broadcast);
  const { url, expiresAt } = objects.address(headers.host!, key);
  return {
    broadcastId,
    canPublish,
    expiresAt,
    cdnLive: {
      provider: ConferenceCdnProvider.VOLCENGINE,
      streamName: `broadcast-${broadcastId}`,
      pushEndpoints: canPublish
        ? [{ protocol: 'webtransport', url: objects.addressInFolder(headers.host!, key, grant) }]
        : [],
      playEndpoints: [{ protocol: 'hls', url }],
      expiresAt,
    },
  };
}
