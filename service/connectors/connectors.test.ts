/*
 * Runs the connection flow over HTTP against one test service that all steps share. A helper
 * starts a connection and reads the answer from the consent page's link; the test then completes
 * it as the wrong user, as the right user and a second time, and finally changes the app. The
 * steps build on each other's stored state, so their order matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

const provider = 'CONNECTOR_PROVIDER_FEISHU';
const status = async () => {
  const { body } = await ask('GET /connectors');
  return (body.connectors as { status: string }[])[0]!.status;
};

/** Starts to connect, gives consent, and returns the query with which the consent page links back. */
async function consent() {
  const { body } = await ask('POST /connectors:start', { provider, returnPath: '/chat' });
  const page = await (await fetch(String(body.authorizeUrl))).text();
  // Only the link that allows access has code directly after the question mark, so the Cancel link
  // can't match.
  const [, query] = /callback\?(code=[^"]+)/.exec(page)!;
  // The link is escaped for HTML. Without undoing that, the second parameter would be named
  // "amp;state".
  return Object.fromEntries(new URLSearchParams(query!.replaceAll('&amp;', '&')));
}

test('connects only the user who has started the connection, and only once', async () => {
  const { accessToken: other } = await client.signIn('new@example.com');
  const forged = await consent();
  const refused = { status: 403, body: { code: 'CONNECTOR_STATE_INVALID' } };
  expect(await ask('POST /connectors:complete', forged, other)).toMatchObject(refused);
  // The right user is refused too, because the other user's attempt has already used up the state.
  expect(await ask('POST /connectors:complete', forged)).toMatchObject(refused);
  expect(await status()).toBe('CONNECTION_STATUS_NOT_CONNECTED');

  const sound = await consent();
  const done = await ask('POST /connectors:complete', { provider, ...sound });
  expect(done.body).toMatchObject({ returnPath: '/chat', connector: { accountName: 'Sam' } });
  expect(await ask('POST /connectors:complete', sound)).toMatchObject(refused);
  expect(await status()).toBe('CONNECTION_STATUS_ACTIVE');

  // The user's consent was for the previous app, so the new app isn't connected.
  const app = { provider, appId: 'cli_mine', appSecret: 'secret' };
  const changed = await ask('POST /connectors:setCustomApp', app);
  expect(changed.body.connector).toMatchObject({ customApp: { appId: 'cli_mine' } });
  expect(JSON.stringify(changed.body)).not.toContain('secret');
  expect(await status()).toBe('CONNECTION_STATUS_NOT_CONNECTED');
});
