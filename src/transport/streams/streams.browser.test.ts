/*
 * Checks which token the URL of a stream carries, when that token is refreshed first, and how the
 * trace parent of a connection is formed. The stream tests open real websockets and read their
 * URLs through `addressOf`; after each test, a hook clears the tokens and closes those sockets.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { impersonate } from '#base/testing/impersonate.ts';
import { clearImpersonation } from '#transport/session/impersonation.ts';
import { openPublicStream, openStream } from './streams.ts';
import { accessTokenExpiresWithin, clearTokens, storeTokens } from '#transport/session/tokens.ts';
import { traceparentFor } from '#base/traceId.ts';

const opened: WebSocket[] = [];

/** Returns the parts of the URL with which a stream was opened. */
function addressOf(socket: WebSocket) {
  // Remembered here so that `afterEach` closes the socket even if a later expectation fails.
  opened.push(socket);
  const { protocol, host, pathname, searchParams } = new URL(socket.url);
  return { start: `${protocol}//${host}`, pathname, query: Object.fromEntries(searchParams) };
}

beforeEach(() => service.reset());
afterEach(() => {
  clearTokens();
  for (const socket of opened.splice(0)) socket.close();
});

test("opens a stream with a token that doesn't expire soon", async () => {
  const tokens = await service.signIn();
  const open = async () => addressOf(await openStream('/ws/dictation', 'vorlane.v1.dictation'));

  // With 40 seconds left, the stored token is used as it is. With 20 seconds left, as below, it is
  // refreshed first, so the limit lies between the two.
  storeTokens({ ...tokens, expires_in: 40 });
  const { start, pathname, query } = await open();
  expect(start).toBe(`ws://${location.host}`);
  expect(pathname).toMatch(/\/api\/v1\/ws\/dictation$/);
  expect(query).toEqual({ access_token: tokens.access_token });

  storeTokens({ ...tokens, expires_in: 20 });
  await open();
  expect((await service.requests()).map(({ call }) => call)).toContain('POST /auth/refresh');

  impersonate('as-ann');
  expect((await open()).query).toEqual({ access_token: 'as-ann' });
  clearImpersonation();
});

test('a token counts as expired if the clock has been set back', async () => {
  storeTokens(await service.signIn());
  expect(accessTokenExpiresWithin()).toBe(false);
  // The argument is computed before the value is queued, so it is the real time minus one day.
  // Only the next call of `Date.now` returns it.
  vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 86_400_000);
  expect(accessTokenExpiresWithin()).toBe(true);
});

test('opens a public stream without a token', async () => {
  storeTokens(await service.signIn());
  const socket = openPublicStream('/ws/shares/a/events', 'vorlane.v1.share-live-events');
  expect(addressOf(socket).query).toEqual({});
});

test('each connection is a new step of the same trace', () => {
  const traceId = 'AB'.repeat(16);
  const [first, second] = [traceparentFor(traceId), traceparentFor(` ${traceId} `)];
  expect(first).toMatch(/^00-(ab){16}-[0-9a-f]{16}-01$/);
  // Both calls share the trace, so the difference comes from the 16 digits after it.
  expect(second).not.toBe(first);
  expect(() => traceparentFor('0'.repeat(32))).toThrow('Invalid W3C trace ID');
});
