/*
 * Answers guests who want to watch a live broadcast or play a replay. Both live calls look up a
 * published session or venue, choose a broadcast and leave it to `accessTo` to refuse one that
 * isn't live. A replay is first turned into a list of stored files, cut where a recording left the
 * air, and then into one address per file. These addresses carry the audience grant, whose check
 * is registered when the controller is created.
 */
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
import type { Controller, ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { madeFilesFolder, momentGrant, recordedFile } from '../moments/playback.ts';
import { broadcastRecordingOf, type ReplayFile } from './broadcastRecording.ts';
import { videoReplay } from './broadcastReplay.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { publishedSession, publishedVenue, sessionsOf } from './conferenceViews.ts';
import { accessTo, audienceGrant, isAudienceGranted } from './liveMedia.ts';
import { makeSeekable } from './makeSeekable.ts';
import { shownBroadcast } from './organizerAccess.ts';
import { type PublicPart, publicPartsOf } from './publicParts.ts';

/** Returns the sound of a recording as a file, without the part that was recorded off the air. */
async function soundIn(context: ServiceContext, part: PublicPart): Promise<ReplayFile[]> {
  const { uid, momentId, publicUntilMs, lengthMs } = part;
  // A file can't be cut to nothing.
  if (publicUntilMs === 0) return [];
  const moment = context.collections.moments.find(uid, momentId);
  // A part without a moment or a sound file yields an empty list, so the replay continues with the
  // remaining parts.
  const file = moment && (await recordedFile(context, uid, moment));
  if (!file) return [];
  // Without an end of the public part, the whole recording is public, and its file is used as it
  // is, without a copy.
  if (publicUntilMs === undefined) return [{ key: file.uri, durationMs: lengthMs }];
  // The length is part of the key, so a copy is reused only for the same cut. With a `lengthMs` of
  // 90000, the name ends in `-until-90000`; if the public length changes, another copy is made.
  const key = `${madeFilesFolder(uid, moment.moment!.id)}${file.id}-until-${lengthMs}`;
  const grant = momentGrant(uid, moment.moment!.id);
  // Because `endMs` is set, a failed cut throws here instead of keeping the uncut sound, and the
  // request fails with it.
  if (!context.objects.find(key))
    await makeSeekable(context, file.uri, { key, endMs: lengthMs, grant });
  return [{ key, durationMs: lengthMs }];
}

/**
 * Returns the files of a replay. A broadcast without a sound file of its own is played from the organizers' moments.
 */
async function replayFiles(
  context: ServiceContext,
  broadcast: ConferenceBroadcast,
  kind: 'audio' | 'video',
): Promise<ReplayFile[]> {
  // Videos have no fallback: if there are none, the list stays empty, even if sound exists.
  if (kind === 'video') return videoReplay(context, broadcast).files;
  const { replay } = broadcastRecordingOf(context, broadcast) ?? {};
  if (replay?.audio) return replay.audio;
  const files: ReplayFile[] = [];
  // The parts are handled one after the other, so that the files keep the order of the recordings.
  // The part numbers in the reply are derived from this order.
  for (const part of publicPartsOf(context, broadcast))
    files.push(...(await soundIn(context, part)));
  return files;
}

/** Serves the live video of broadcasts, and their replays. */
export const conferenceMedia: Controller = (context) => {
  const { objects, addresses } = context;
  // `audienceGrant` writes the word `audience` and the broadcast's id, and this check receives the
  // id. It looks at the stored status of session and conference, so unpublishing either one ends
  // the access.
  objects.grants.set('audience', (id) => isAudienceGranted(context, id));

  function joinSession(call: ApiRequest) {
    const { broadcastId } = read(JoinConferenceSessionMediaRequestSchema, call);
    const { uid, session } = publishedSession(context, call);
    const broadcast = chosenBroadcast(context, uid, session.sessionId, broadcastId);
    // Without a grant as the last argument, the reply contains only the address for playing, and
    // none for sending video.
    return reply(JoinConferenceSessionMediaResponseSchema, {
      access: accessTo(context, call, broadcast),
    });
  }

  /** Returns access to the live broadcast from a venue, whichever session it belongs to. */
  function joinVenue(call: ApiRequest) {
    const { broadcastId } = read(JoinConferenceVenueMediaRequestSchema, call);
    const { uid, conference, venue } = publishedVenue(context, call);
    // Each session of the venue contributes only its chosen broadcast, and the first live one
    // wins. A requested id narrows this down further; if nothing remains, `accessTo` answers with
    // 409.
    const broadcast = sessionsOf(context, uid, conference)
      .filter(({ venueId }) => venueId === venue.venueId)
      .map(({ sessionId }) => chosenBroadcast(context, uid, sessionId))
      .find((each) => each?.live && (!broadcastId || each.broadcastId === broadcastId));
    return reply(JoinConferenceVenueMediaResponseSchema, {
      access: accessTo(context, call, broadcast),
    });
  }

  async function replayAccess(call: ApiRequest) {
    const { kind } = read(GetConferenceBroadcastReplayAccessRequestSchema, call);
    const open = publishedSession(context, call);
    const broadcast = shownBroadcast(context, call.uid, open, call.params.broadcast)!;
    // Any kind other than video is served as sound, including a request that names no kind. The
    // reply then reports `AUDIO` instead of the unset value.
    const name = kind === ConferenceReplayMediaKind.VIDEO ? 'video' : 'audio';
    const files = await replayFiles(context, broadcast, name);
    // Past this check there is at least one file, which the expiry time below relies on.
    if (files.length === 0)
      throw new HttpError(404, 'CONFERENCE_REPLAY_NOT_FOUND', 'There is no such replay');
    const addressOf = (key: string) =>
      addresses.forReading(call.headers.host!, key, { grant: audienceGrant(broadcast) });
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
    // The total is added up as `bigint`, hence the start value `0n`: parts of 60000 and 30000 ms
    // give 90000n, while a plain 0 would throw.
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
