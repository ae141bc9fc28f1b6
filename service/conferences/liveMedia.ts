import type { MessageInitShape } from '@bufbuild/protobuf';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  ConferenceCdnProvider,
  type ConferenceMediaAccessSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';

type BroadcastRef = Pick<ConferenceBroadcast, 'broadcastId'>;

/** Returns the grant in the audience's file addresses. The addresses work only while the session is published. */
export const audienceGrant = ({ broadcastId }: BroadcastRef) => `audience ${broadcastId}`;

export function isAudienceGranted({ collections }: Store, id: string): boolean {
  const { broadcasts, sessions, conferences } = collections;
  const [found] = broadcasts.with({ broadcastId: BigInt(id) });
  const session = found && sessions.find(found.uid, found.item.sessionId);
  const conference = session && conferences.find(found.uid, session.conferenceId);
  return session?.published === true && conference?.status === ConferenceStatus.PUBLISHED;
}

/**
 * Returns the folder that holds the files of the live video. Its name contains a signature, so that nobody can guess
 * it.
 */
const folderOf = ({ state }: Store, broadcast: BroadcastRef) =>
  `granted/${audienceGrant(broadcast)}/${state.sign('live picture', String(broadcast.broadcastId))}/`;

/** Returns the key of the playlist, in which players find the other files of the live video. */
export const pictureKey = (store: Store, broadcast: BroadcastRef) =>
  `${folderOf(store, broadcast)}index.m3u8`;

export const endPicture = (store: Store, broadcast: BroadcastRef) =>
  store.objects.deleteFolder(folderOf(store, broadcast));

/**
 * Returns the address at which the live video is played. With a grant, also returns the address to which the organizer
 * sends the video.
 */
export function accessTo(
  store: Store,
  { headers }: ApiRequest,
  broadcast: ConferenceBroadcast | undefined,
  grant?: string,
): MessageInitShape<typeof ConferenceMediaAccessSchema> {
  if (!broadcast?.live)
    throw new HttpError(409, 'CONFERENCE_MEDIA_NOT_LIVE', 'The session is not live');
  const { broadcastId } = broadcast;
  const canPublish = grant !== undefined;
  const { addresses } = store;
  const host = headers.host!;
  const key = pictureKey(store, broadcast);
  const { url, expiresAt } = addresses.forReading(host, key);
  return {
    broadcastId,
    canPublish,
    expiresAt,
    cdnLive: {
      provider: ConferenceCdnProvider.VOLCENGINE,
      streamName: `broadcast-${broadcastId}`,
      pushEndpoints: canPublish
        ? [{ protocol: 'webtransport', url: addresses.forWritingInFolder(host, key, grant) }]
        : [],
      playEndpoints: [{ protocol: 'hls', url }],
      expiresAt,
    },
  };
}
