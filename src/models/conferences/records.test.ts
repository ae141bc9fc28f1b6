import type { JsonValue } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { ConferenceBroadcastSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { ConferenceMediaAccessSchema } from '#schema/vorlane/conference/v1/media_pb.ts';
import { ConferenceReplayAccessSchema } from '#schema/vorlane/conference/v1/replay_access_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { parseConferenceBroadcast } from './broadcast.ts';
import { parseMediaAccess } from './mediaAccess.ts';
import { parseReplayAccess } from './replayAccess.ts';

const later = '2030-01-01T00:00:00Z';

const part = (partNumber: number, playbackUrl = 'https://media.example/a.mp4') => ({
  partNumber,
  playbackUrl,
});
const replay = (parts: object[], about = {}) =>
  parseReplayAccess(
    fromJson(ConferenceReplayAccessSchema, {
      kind: 'CONFERENCE_REPLAY_MEDIA_KIND_VIDEO',
      expiresAt: later,
      parts,
      ...about,
    } as JsonValue),
    { headers: {} },
  );

test('sorts the parts of a replay in playing order', () => {
  const { parts } = replay([part(3), part(1), part(2)]);
  expect(parts.map(({ part_number }) => part_number)).toEqual([1, 2, 3]);
});

test.each([
  [[], 'conference replay has no playable parts'],
  [[part(1), part(1)], 'conference replay part number is invalid'],
  [[part(0)], 'conference replay part number is invalid'],
  [[part(1, 'ftp://media.example/a')], 'conference replay playback_url protocol is unsafe'],
  [[part(1, 'a.mp4')], 'conference replay playback_url is invalid'],
  [[{ ...part(1), sizeBytes: '-1' }], 'conference replay part size_bytes is invalid'],
])('refuses the replay parts %j', (parts, problem) => {
  expect(() => replay(parts)).toThrow(`Invalid API response: ${problem}`);
});

const play = { protocol: ' FLV ', url: 'https://live.example/a.flv' };
const cdnLive = {
  provider: 'CONFERENCE_CDN_PROVIDER_VOLCENGINE',
  streamName: 'a',
  expiresAt: later,
  playEndpoints: [play],
};
const room = { serverUrl: 'wss://room.example', roomName: 'a', accessToken: 'b' };
const media = (about: object, role: 'audience' | 'publisher' = 'audience', headers = {}) =>
  parseMediaAccess(
    fromJson(ConferenceMediaAccessSchema, { expiresAt: later, ...about } as JsonValue),
    role,
    { headers },
  );

test('converts expiry times to the clock of the device', () => {
  const date = new Date(Date.parse(later) - 3600_000).toUTCString();
  const access = media({ cdnLive }, 'audience', { date });
  for (const { expires_at } of [access, access.cdn_live!])
    expect(Math.abs(Date.parse(expires_at) - Date.now() - 3600_000)).toBeLessThan(5000);
});

test('accepts both a room and a CDN stream for the audience', () => {
  const access = media({ ...room, cdnLive });
  expect(access.livekit).toMatchObject({ server_url: 'wss://room.example/' });
  expect(access.cdn_live!.play_endpoints).toEqual([{ protocol: 'flv', url: play.url }]);
});

test.each([
  [{}, 'conference media transport is required'],
  [{ canPublish: true, ...room }, 'conference media publish permission is invalid'],
  [{ ...room, accessToken: ' ' }, 'conference media LiveKit capability is incomplete'],
  [{ ...room, serverUrl: 'https://a.example' }, 'conference media server_url must use ws or wss'],
  [{ ...room, broadcastId: '0' }, 'conference media broadcast_id is invalid'],
  [
    { cdnLive: { ...cdnLive, pushEndpoints: [play] } },
    'public conference media must not include push endpoints',
  ],
  [
    { cdnLive: { ...cdnLive, playEndpoints: [{ ...play, url: 'data:video/mp4,a' }] } },
    'conference CDN live play URL protocol is unsafe',
  ],
])('refuses the media access %j for the audience', (about, problem) => {
  expect(() => media(about)).toThrow(`Invalid API response: ${problem}`);
});

test('refuses media access without a push address for an organizer', () => {
  expect(() => media({ canPublish: true, cdnLive }, 'publisher')).toThrow(
    'conference CDN live push endpoint is required',
  );
});

test.each([
  [{ sessionId: '1' }, 'Invalid broadcast identity'],
  [{ broadcastId: '1', sessionId: '1', replay: { audio: {} } }, 'replay metadata is invalid'],
])('refuses the broadcast %j', (about, problem) => {
  const message = fromJson(ConferenceBroadcastSchema, { startedAt: later, ...about } as JsonValue);
  expect(() => parseConferenceBroadcast(message)).toThrow(problem);
});
