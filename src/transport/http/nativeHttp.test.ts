import { beforeEach, expect, test, vi } from 'vitest';

const request = vi.fn<(call: object) => Promise<object>>();
vi.stubGlobal('appshell', { platform: 'ios', plugins: { NativeHttp: { request } } });
vi.stubGlobal('vorlaneBuild', {
  target: 'shell',
  apiOrigin: 'https://api.example',
  siteOrigin: 'https://site.example',
});
const { bareClient } = await import('#transport/calls/clients.ts');

beforeEach(() => {
  request.mockReset();
});

test('sends requests through the mobile shell', async () => {
  request.mockResolvedValue({ status: 200, headers: { 'X-Trace-Id': 'a1' }, data: { ok: true } });
  const answer = await bareClient.post('/things', { title: 'new' }, { query: { page: 2 } });
  expect(request).toHaveBeenCalledWith({
    url: 'https://api.example/api/v1/things?page=2',
    method: 'POST',
    headers: expect.objectContaining({ 'Content-Type': 'application/json' }),
    data: '{"title":"new"}',
    responseType: 'json',
    connectTimeout: 5000,
    readTimeout: 5000,
    disableRedirects: true,
  });
  expect(answer).toMatchObject({
    status: 200,
    headers: { 'x-trace-id': 'a1' },
    data: { ok: true },
  });
});

test.each([
  ['a picture', 'image/png', btoa('\u0001ÿ'), [1, 255]],
  ['a JSON response', 'application/json', { a: 1 }, [...new TextEncoder().encode('{"a":1}')]],
])('returns %s as bytes if the caller requests bytes', async (_, type, data, bytes) => {
  request.mockResolvedValue({ status: 200, headers: { 'Content-Type': type }, data });
  const answer = await bareClient.get<ArrayBuffer>('/file', { responseType: 'arraybuffer' });
  expect([...new Uint8Array(answer.data)]).toEqual(bytes);
});

test.each([
  [
    'a 404',
    () => Promise.resolve({ status: 404, headers: {}, data: { code: 'GONE' } }),
    { code: 'ERR_BAD_REQUEST', message: 'Request failed with status code 404' },
  ],
  [
    'a lost connection',
    () => Promise.reject(new Error('no route')),
    { code: 'ERR_NETWORK', message: 'no route' },
  ],
  [
    'a timeout',
    () => new Promise<object>(() => {}),
    { code: 'ECONNABORTED', message: 'timeout of 20ms exceeded' },
  ],
])('%s causes the same error as in a browser', async (_, answer, failure) => {
  request.mockImplementation(answer);
  await expect(bareClient.get('/things', { timeoutMs: 20 })).rejects.toMatchObject(failure);
});

test("doesn't send a request that was aborted before", async () => {
  const call = bareClient.post('/things', {}, { signal: AbortSignal.abort() });
  await expect(call).rejects.toMatchObject({ code: 'ERR_CANCELED' });
  expect(request).not.toHaveBeenCalled();
});

test('aborts a request without waiting for the shell', async () => {
  request.mockReturnValue(new Promise(() => {}));
  const control = new AbortController();
  const call = bareClient.get('/things', { signal: control.signal });
  await expect.poll(() => request).toHaveBeenCalled();
  control.abort();
  await expect(call).rejects.toMatchObject({ code: 'ERR_CANCELED', message: 'canceled' });
});
