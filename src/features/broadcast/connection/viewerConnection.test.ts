/*
 * Checks how a viewer's connection shares, repeats and abandons attempts, with a made-up join
 * function instead of the service. The answers never contain a media room, so an attempt ends
 * either with stream endpoints or with an error. `watch` collects the reported states in order,
 * and the tests compare them with the number of joins and the outcome of the promises.
 */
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

/** Creates the connection of a viewer, and keeps all states that it reports. */
function watch(join: JoinMedia) {
  const states: ConferenceMediaState[] = [];
  const { connect, disconnect } = viewerConnection((state) => states.push(state));
  const connection = { connect: () => connect(join), disconnect };
  return { connection, latest: () => states.at(-1), statuses: () => states.map((s) => s.status) };
}

test('joins only once for several calls, and again after it was disconnected', async () => {
  let joined = 0;
  const { connection, latest } = watch(async () => {
    joined += 1;
    return accessTo(['rtm', 'flv', 'hls']);
  });
  // The second call starts while the first join is still pending, and the third one after it has
  // succeeded. Neither may join again, so the count stays at 1.
  await Promise.all([connection.connect(), connection.connect()]);
  await connection.connect();
  expect(joined).toBe(1);
  expect(latest()?.playbackEndpoints.map(({ protocol }) => protocol)).toEqual(['flv', 'hls']);
  connection.disconnect();
  await connection.connect();
  expect(joined).toBe(2);
});

// In the second row, `flv` could be played, but the role is checked before the endpoints, so the
// kind is `connection` and not `unsupported`.
test.each([
  ['no stream that can be played', async () => accessTo(['rtm']), 'unsupported'],
  ['access for an organizer', async () => accessTo(['flv'], true), 'connection'],
  ['no response', () => Promise.reject(new Error('offline')), 'connection'],
])('reports an error if the service returns %s', async (_, join, errorKind) => {
  const { connection, latest } = watch(join);
  await expect(connection.connect()).rejects.toThrow();
  expect(latest()).toMatchObject({ status: 'error', errorKind });
});

test('ignores a response that arrives after the viewer has left', async () => {
  const { connection, statuses } = watch(async () => accessTo(['flv']));
  const connecting = connection.connect();
  // Runs before the awaited join can continue, so `enter` finds its signal aborted and returns
  // without reporting `connected`. The promise therefore resolves instead of rejecting.
  connection.disconnect();
  await connecting;
  expect(statuses()).toEqual(['connecting', 'idle']);
});
