import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  JoinConferenceSessionMediaRequestSchema,
  JoinConferenceSessionMediaResponseSchema,
  JoinConferenceVenueMediaRequestSchema,
  JoinConferenceVenueMediaResponseSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import {
  GetConferenceBroadcastReplayAccessRequestSchema,
  GetConferenceBroadcastReplayAccessResponseSchema,
} from '#schema/vorlane/conference/v1/replay_access_pb.ts';
import { ConferenceReplayMediaKind } from '#schema/vorlane/conference/v1/replay_pb.ts';
import type { Asked, Family, Ground } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { recordedFile } from '../moments/playback.ts';
import { chosenBroadcast, recordingOf, videoReplay } from './broadcasts.ts';
import { accessTo } from './liveMedia.ts';
import { publishedSession, publishedVenue, sessionsOf } from './programme.ts';
import type { ReplayFile } from './sentVideos.ts';

/** What can be played of a broadcast. Its sound may be the recording of an organizer's own moment. */
async function replayFiles(
  ground: Ground,
  broadcast: ConferenceBroadcast,
  kind: 'audio' | 'video',
): Promise<ReplayFile[]> {
  if (kind === 'video') return videoReplay(ground, broadcast).files;
  const recording = recordingOf(ground, broadcast);
  const files = recording?.replay.audio ?? [];
  if (!recording || files.length > 0) return files;
  const { uid, momentId } = recording;
  const moment = ground.shelves.moments.find(uid, momentId);
  const file = moment && (await recordedFile(ground, uid, moment));
  return file ? [{ key: file.uri, durationMs: file.durationSec * 1000 }] : [];
}

/** The picture and sound of broadcasts: while they run, and afterwards. */
export const conferenceMedia: Family = (ground) => {
  const { objects } = ground;

  function joinSession(asked: Asked) {
    const { broadcastId } = read(JoinConferenceSessionMediaRequestSchema, asked);
    const { uid, session } = publishedSession(ground, asked);
    const broadcast = chosenBroadcast(ground, uid, session.sessionId, broadcastId);
    return reply(JoinConferenceSessionMediaResponseSchema, {
      access: accessTo(ground, asked, broadcast),
    });
  }

  /** What is broadcast from the venue now, whatever session it belongs to. */
  function joinVenue(asked: Asked) {
    const { broadcastId } = read(JoinConferenceVenueMediaRequestSchema, asked);
    const { uid, conference, venue } = publishedVenue(ground, asked);
    const broadcast = sessionsOf(ground, uid, conference)
      .filter(({ venueId }) => venueId === venue.venueId)
      .map(({ sessionId }) => chosenBroadcast(ground, uid, sessionId))
      .find((each) => each?.live && (!broadcastId || each.broadcastId === broadcastId));
    return reply(JoinConferenceVenueMediaResponseSchema, {
      access: accessTo(ground, asked, broadcast),
    });
  }

  async function replayAccess(asked: Asked) {
    const { kind } = read(GetConferenceBroadcastReplayAccessRequestSchema, asked);
    const { uid, session } = publishedSession(ground, asked);
    const broadcast = chosenBroadcast(ground, uid, session.sessionId, asked.params.broadcast)!;
    const name = kind === ConferenceReplayMediaKind.VIDEO ? 'video' : 'audio';
    const files = await replayFiles(ground, broadcast, name);
    if (files.length === 0)
      throw new Refusal(404, 'CONFERENCE_REPLAY_NOT_FOUND', 'There is no such replay');
    const addressOf = (key: string) => objects.address(asked.headers.host!, key);
    const parts = files.map(({ key, durationMs }, index) => {
      const { contentType, size } = objects.find(key)!;
      return {
        partNumber: index + 1,
        playbackUrl: addressOf(key).url,
        mimeType: contentType,
        durationMs: BigInt(durationMs),
        sizeBytes: BigInt(size),
      };
    });
    return reply(GetConferenceBroadcastReplayAccessResponseSchema, {
      access: {
        kind: kind || ConferenceReplayMediaKind.AUDIO,
        parts,
        expiresAt: addressOf(files[0]!.key).expiresAt,
        durationMs: parts.reduce((sum, part) => sum + part.durationMs, 0n),
      },
    });
  }

  return {
    calls: [
      ['POST', '/conferences/{slug}/sessions/{session}:join-media', 'anyone', joinSession],
      ['POST', '/conferences/{slug}/venues/{venue}:join-media', 'anyone', joinVenue],
      [
        'GET',
        '/conferences/{slug}/sessions/{session}/broadcasts/{broadcast}/replay-access',
        'anyone',
        replayAccess,
      ],
    ],
  };
};
