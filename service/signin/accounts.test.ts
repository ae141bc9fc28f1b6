/*
 * Checks which status a sign-in by email gets, using one client for the whole file.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { samplePassword } from '../sample/password.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

// The first two rows must find the account despite capitals or invisible direction marks. A wrong
// password gives 401, an unknown address 404.
test.each([
  ['SAM@example.com', samplePassword, 200],
  ['\u202dsam@example.com\u202c', samplePassword, 200],
  ['sam@example.com', 'another-pass-1', 401],
  ['nobody@example.com', samplePassword, 404],
])(
  'responds to a sign-in as %j with the password %s with status %i',
  async (email, password, status) => {
    expect((await client.ask('POST /auth/login', { email, password })).status).toBe(status);
  },
);
