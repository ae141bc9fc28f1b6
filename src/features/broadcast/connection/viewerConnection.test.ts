import { expect, test } from 'vitest';
import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import type { JoinMedia } from './mediaAttempts.ts';
import { viewerConnection } from './viewerConnection.ts';
import type { ConferenceMediaState } from './mediaState.ts';

const accessTo = (protocols: string[], can_publish = false): ConferenceMediaAccessRecord => ({
  livekit: null,
  cdn_live: {
    provider: 'volcengine',
    stream_name: 'stage',
    push_endpoints: [],
    play_endpoints: protocols.map((protocol) => ({ protocol, url: protocol })),
    expires_at: '2030-01-01T00:00:00.000Z',
  },
  can_publish,
  expires_at: '2030-01-01T00:00:00.000Z',
});

/** What a viewer sees, from the first press on. */
function watch(join: JoinMedia) {
  const states: ConferenceMediaState[] = [];
  const { connect, disconnect } = viewerConnection((state) => states.push(state));
  const connection = { connect: () => connect(join), disconnect };
  return { connection, latest: () => states.at(-1), statuses: () => states.map((s) => s.status) };
}

test('joins once, however often it is asked, and again after it was left', async () => {
  let joined = 0;
  const { connection, latest } = watch(async () => {
    joined += 1;
    return accessTo(['rtm', 'flv', 'hls']);
  });
  await Promise.all([connection.connect(), connection.connect()]);
  await connection.connect();
  expect(joined).toBe(1);
  expect(latest()?.playbackEndpoints.map(({ protocol }) => protocol)).toEqual(['flv', 'hls']);
  connection.disconnect();
  await connection.connect();
  expect(joined).toBe(2);
});

test.each([
  ['nothing that can be played', async () => accessTo(['rtm']), 'unsupported'],
  ['the right to send', async () => accessTo(['flv'], true), 'connection'],
  ['no answer', () => Promise.reject(new Error('offline')), 'connection'],
])('says why there is no picture when it is given %s', async (_, join, errorKind) => {
  const { connection, latest } = watch(join);
  await expect(connection.connect()).rejects.toThrow();
  expect(latest()).toMatchObject({ status: 'error', errorKind });
});

test('an answer that comes after the viewer has left changes nothing', async () => {
  const { connection, statuses } = watch(async () => accessTo(['flv']));
  const connecting = connection.connect();
  connection.disconnect();
  await connecting;
  expect(statuses()).toEqual(['connecting', 'idle']);
});
