/*
 * Sends real HTTP requests to a running service and checks status codes, sign-in rules and what
 * ends up on disk. One shared client is started before the tests and stopped after them, so codes,
 * notes and accounts from one test are still there in the next. `send` returns just the status of
 * a raw request, while `ask` goes through the client and also gives the body. The last test starts
 * a second service with its own folder.
 */
import { mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { Agent, request as sendRequest } from 'node:http';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { SentCode } from './core/oneTimeCodes.ts';
import { startService } from './service.ts';
import type { Tokens } from './testControls.ts';
import { TestClient } from './testClient.ts';

const client = new TestClient();
/**
 * Called without the client in front, so `ask` must not depend on `this` at the time of the call.
 */
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

const asJson = { 'Content-Type': 'application/json' };
/**
 * Starts with a brace, so `note.slice(1)` below is no longer valid JSON.
 */
const note = JSON.stringify({ title: 'Sent' });

/** Sends a request exactly as given, even if it is invalid, and returns the status of the response. */
const send = (method: string, path: string, headers = {}, body = '', agent?: Agent) =>
  new Promise<number>((resolve, reject) => {
    // Read on each call, because the client starts in `beforeAll`, after this module has been
    // evaluated.
    const { port, accessToken } = client;
    const authorization = { Authorization: `Bearer ${accessToken}` };
    // The given headers come last and replace a default of the same name.
    const settings = { port, method, path, agent, headers: { ...authorization, ...headers } };
    // The body must be consumed even though nobody reads it. Otherwise the connection would not
    // become free for the next request.
    sendRequest(settings, (answer) => resolve(answer.resume().statusCode!))
      .on('error', reject)
      .end(body);
  });

test.each<[what: string, status: number, ...request: Parameters<typeof send>]>([
  ['an address that consists of slashes', 404, 'POST', '//'],
  ['an invalid address', 400, 'GET', '*%'],
  ['a file whose name is not encoded properly', 400, 'GET', '/objects/%zz'],
  ['a body that is too long', 413, 'POST', '/api/v1/moments', asJson, 'x'.repeat(17_000_000)],
  ['a body that is not JSON', 400, 'POST', '/api/v1/moments', asJson, note.slice(1)],
])('responds to %s with the status %i', async (_what, status, ...request) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(await send(...request)).toBe(status);
});

test('accepts the next request on the same connection after it has refused a file', async () => {
  // With a single socket that is kept open, the second request has to follow the refused upload
  // instead of running beside it.
  const connection = new Agent({ keepAlive: true, maxSockets: 1 });
  // The form has no closing boundary, and its 200,000 characters are more than a server needs to
  // read before it can refuse.
  const form = `--x\r\nContent-Disposition: form-data; name="file"\r\n\r\n${'x'.repeat(200_000)}`;
  const asForm = { 'Content-Type': 'multipart/form-data; boundary=x' };
  expect(await send('POST', '/objects/', asForm, form, connection)).toBe(403);
  expect(await send('GET', '/api/v1/moments', {}, '', connection)).toBe(200);
  connection.destroy();
});

test('ignores a body whose content type any other site could send', async () => {
  const titles = async () => JSON.stringify((await ask('GET /moments?query=Sent')).body);
  // A page of another site can send `text/plain` without asking first. The parameter contains
  // `json`, so a mere search for that word in the header would accept it.
  await send('POST', '/api/v1/moments', { 'Content-Type': 'text/plain;a=json' }, note);
  expect(await titles()).not.toContain('Sent');
  await send('POST', '/api/v1/moments', { 'Content-Type': 'application/json;charset=utf-8' }, note);
  expect(await titles()).toContain('Sent');
});

test('sends only one code per minute, and doesn’t allow more attempts after a new code', async () => {
  // Fakes just the date. Real timers keep running, which the HTTP requests need, and the date
  // stands still until the test moves it.
  vi.useFakeTimers({ toFake: ['Date'] });
  const minute = 60_000;
  const askForCode = (email: string) =>
    ask('POST /auth/email/send-code', { email, scene: 'EMAIL_CODE_SCENE_LOGIN' });
  const signIn = async (email: string, wrongCode?: string) => {
    // The last code in the list belongs to the latest request, so `signIn` must follow
    // `askForCode` directly.
    const sent = (await ask('GET /__local/codes')).body as unknown as SentCode[];
    const { code, verificationId: verification_id } = sent.at(-1)!;
    const proof = { email, code: wrongCode ?? code, verification_id };
    return (await ask('POST /auth/email/code-login', proof)).status;
  };

  const statuses = [];
  // The three spellings count as one address. Two wrong attempts per round make six: five get 400,
  // and the sixth gets 429 although a third code was sent.
  for (const email of ['sam@example.com', 'SAM@example.com', 'sam@Example.com']) {
    expect((await askForCode(email)).status).toBe(200);
    expect((await askForCode(email)).status).toBe(429);
    statuses.push(await signIn(email, 'wrong'), await signIn(email, 'wrong'));
    // Lets the minute pass, so that the first request of the next round gets 200 again.
    vi.setSystemTime(Date.now() + minute);
  }
  expect(statuses).toEqual([400, 400, 400, 400, 400, 429]);
  // Even the correct code is refused now, because new codes did not reset the attempts.
  expect(await signIn('sam@example.com')).toBe(429);

  vi.setSystemTime(Date.now() + 10 * minute);
  await askForCode('sam@example.com');
  expect(await signIn('sam@example.com')).toBe(200);
  vi.useRealTimers();
});

test.each([
  ['the user has signed out', 'POST /auth/logout'],
  ['a new password has signed the user out', 'POST /auth/password/change'],
])('refuses a code that was already used after %s', async (_, signOut) => {
  const email = 'admin@example.com';
  // Each request carries the same visitor cookie, so the repeated sign-in comes from the same
  // visitor.
  const post = (path: string, body: object) =>
    send(
      'POST',
      `/api/v1/auth${path}`,
      { ...asJson, Cookie: `visitor=${'f'.repeat(32)}` },
      JSON.stringify(body),
    );
  await post('/email/send-code', { email, scene: 'EMAIL_CODE_SCENE_LOGIN' });
  const sent = (await ask('GET /__local/codes')).body as unknown as SentCode[];
  const { code, verificationId: verification_id } = sent.at(-1)!;
  const signIn = () => post('/email/code-login', { email, code, verification_id });
  // Until the user signs out, the same visitor may repeat the sign-in with the same code.
  expect([await signIn(), await signIn()]).toEqual([200, 200]);
  const { accessToken, refreshToken: refresh_token } = await client.signIn(email);
  const passwords = { current_password: 'sample-pass-1', new_password: 'sample-pass-2' };
  // One body serves both rows: it holds the refresh token as well as the passwords.
  await ask(signOut, { ...passwords, refresh_token }, accessToken);
  expect(await signIn()).toBe(400);
});

test('returns the tokens for a new password again if the request is repeated, but never stores them', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  const change = {
    current_password: 'sample-pass-1',
    new_password: 'sample-pass-2',
    idempotency: { key: 'change' },
  };
  const first = await ask('POST /auth/password/change', change, accessToken);
  const again = await ask('POST /auth/password/change', change, accessToken);
  const { refreshToken } = first.body.tokens as Tokens;
  expect(again.body).toEqual(first.body);

  // Recent writes may still be in the write-ahead log, so the `-wal` file is searched, too.
  const files = readdirSync(client.folder).filter((file) => /\.db(-wal)?$/.test(file));
  // Latin-1 turns each byte into one character, so binary content can be searched as text.
  const stored = files.map((file) => readFileSync(join(client.folder, file), 'latin1')).join();
  // Proves that the database was really read. With an empty string, the next check would pass for
  // nothing.
  expect(stored).toContain('sessions');
  expect(stored).not.toContain(refreshToken);
});

test('accepts each refresh token only once if a test wants this', async () => {
  const { refreshToken } = await client.signIn('sam@example.com');
  const renew = () => ask('POST /auth/refresh', { refresh_token: refreshToken });
  await ask('POST /__local/settings', { refreshGraceMs: 0 });
  // The elements are awaited from left to right, so the second renewal starts after the first has
  // finished.
  expect([(await renew()).status, (await renew()).status]).toEqual([200, 401]);
});

test('serves only the client’s sources with hot reload, and no other files of the project', async () => {
  const data = mkdtempSync(join(client.folder, 'dev-'));
  const service = await startService({ data, port: 0, dev: true });
  // Closes the second service even if an expectation fails.
  onTestFinished(() => service.close());
  const status = async (path: string) =>
    (await fetch(`http://localhost:${service.port}${path}`)).status;
  // This module has no imports. Modules with imports have to wait until all packages are prepared.
  expect(await status('/src/base/baseMimeType.ts')).toBe(200);
  // The same file by three routes: directly, as a raw import, and by its absolute path.
  const hidden = ['/package.json', '/package.json?import&raw', `/@fs${process.cwd()}/package.json`];
  expect(await Promise.all(hidden.map(status))).toEqual([403, 403, 403]);
  const answer = await fetch(`http://localhost:${service.port}/`, {
    headers: { Origin: 'http://localhost:1' },
  });
  expect(answer.headers.get('access-control-allow-origin')).toBeNull();
});
