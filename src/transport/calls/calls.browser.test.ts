/*
 * Runs `apiCall` and `sharedGet` in a browser, mostly against a service whose replies are scripted
 * by the test beforehand. Replies scripted for the same call are used up in order, and
 * `requests()` then shows what was sent. Two tests replace `window.fetch` instead, to return a web
 * page or an empty text.
 */
import { service } from '#base/testing/service.ts';
import { t } from '#i18n/texts.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { RefreshTokenResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { apiCall, checkedBody, path } from './apiCall.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { isRefusal, isRetryableError } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { requirePart } from './replyChecks.ts';
import { sharedGet } from './sharedGet.ts';

beforeEach(() => service.reset());

const calls = async () => (await service.requests()).map(({ call }) => call);

test('sends body and query, and rejects an incomplete response', async () => {
  // `someday` is unknown to the schema and is ignored in a reply, whereas `checkedBody` below
  // rejects the unknown `tokns` in a request.
  const body = { tokens: { access_token: 'a', someday: 1 } };
  await service.script('PUT /things/a%2Fb', { status: 200, body });
  // `{}` parses but leaves `tokens` unset, so `requirePart` throws. The 204 has no body to parse
  // at all.
  await service.script('PUT /things/a%2Fb', { status: 200, body: {} });
  await service.script('PUT /things/a%2Fb', { status: 204 });
  const put = () =>
    apiCall('PUT', path`/things/${'a/b'}`, {
      body: { title: 'new' },
      query: { revision: 3 },
      reply: RefreshTokenResponseSchema,
      read: ({ tokens }) => requirePart(tokens, 'thing').accessToken,
    });
  expect(await put()).toBe('a');
  await expect(put()).rejects.toThrow('Invalid API response: thing is required');
  await expect(put()).rejects.toThrow('Invalid API response: empty body');
  const [request] = await service.requests();
  expect(request).toMatchObject({ body: { title: 'new' }, query: { revision: '3' } });
  expect(() => checkedBody(RefreshTokenResponseSchema, { tokns: {} })).toThrow(/tokns/);
});

test.each(['..', '.', 'a/../b', '%2e%2e', '?a#b'])(
  "the id %s doesn't change the rest of the path",
  (id) => {
    // `new URL` resolves dot segments, also in the form `%2e%2e`, and ends the path at `?` or `#`.
    // An unescaped `..` would turn this path into `/parts`.
    const { pathname } = new URL(path`/things/${id}/parts`, 'http://service');
    expect(pathname).toMatch(/^\/things\/[^/]+\/parts$/);
  },
);

test.each([{}, [], { tokens: 7 }])(
  'reports an unusable response as an error of the service: %j',
  async (body) => {
    await service.script('GET /things', { status: 200, body });
    const read = apiCall('GET', '/things', {
      reply: RefreshTokenResponseSchema,
      read: ({ tokens }) => requirePart(tokens, 'thing'),
    });
    // Turning the rejection into a value lets several checks inspect the same error.
    const failure = await read.catch((caught: unknown) => caught);
    const { message, diagnostics } = toErrorInfo(failure);
    expect(message).toBe(t('errors.api.server'));
    expect(diagnostics).toMatch(/^trace_id: \w+/m);
    expect(isRetryableError(failure)).toBe(true);
  },
);

test('treats a web page from the network of a hotel or company as a network error', async () => {
  const page = new Response('<h1>Welcome</h1>', { headers: { 'Content-Type': 'text/html' } });
  vi.spyOn(window, 'fetch').mockResolvedValueOnce(page);
  const failure = await apiCall('DELETE', '/things').catch((caught: unknown) => caught);
  expect(toErrorInfo(failure).message).toBe(t('common.networkError'));
  // `pollDurableJob` gives up at a refusal but retries other failures, so such a page must not
  // count as one.
  expect(isRefusal(failure)).toBe(false);
});

test('accepts an empty response, whatever its content type is', async () => {
  const done = new Response('', { headers: { 'Content-Type': 'text/html' } });
  vi.spyOn(window, 'fetch').mockResolvedValueOnce(done);
  await expect(apiCall('DELETE', '/things')).resolves.not.toThrow();
});

test('equal simultaneous reads share one request, but never across sessions', async () => {
  // The delay keeps the first read open while the others start. Three reads make two requests: the
  // first two get the same object although their query keys are in a different order, and the
  // third gets its own because `resetSession` ran before it.
  await service.script('GET /auth/config', { delayMs: 100 }, 2);
  const first = sharedGet('/auth/config', { a: 1, b: 2 });
  const same = sharedGet('/auth/config', { b: 2, a: 1 });
  resetSession();
  const ofTheNextSession = sharedGet('/auth/config', { a: 1, b: 2 });
  expect(await same).toBe(await first);
  expect(await ofTheNextSession).not.toBe(await first);
  expect(await calls()).toHaveLength(2);
});
