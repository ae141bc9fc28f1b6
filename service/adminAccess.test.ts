import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from './testClient.ts';

const client = new TestClient();

beforeAll(() => client.start());
afterAll(() => client.stop());

const statusFor = async (token: string) =>
  (await client.ask('GET /admin/access/me', undefined, token)).status;

test('gives administrator rights only to the account with the email address of the administrator', async () => {
  expect(await statusFor((await client.signIn('admin@example.com')).accessToken)).toBe(200);
  expect(await statusFor((await client.signIn('sam@example.com')).accessToken)).toBe(403);

  // The id of an Apple account can be the same text.
  const credential = { authorization_code: { code: 'admin@example.com' } };
  const { body } = await client.ask('POST /auth/oauth/login', { provider: 'apple', credential });
  const { ticket } = body.onboarding as { ticket: string };
  const { tokens } = (await client.ask('POST /auth/oauth/complete', { ticket })).body;
  expect(await statusFor((tokens as { accessToken: string }).accessToken)).toBe(403);
});
