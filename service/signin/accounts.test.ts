import { afterAll, beforeAll, expect, test } from 'vitest';
import { hashPassword } from '../core/password.ts';
import { State } from '../core/state.ts';
import { TestClient } from '../testClient.ts';
import type { Tokens } from '../testControls.ts';
import { addAccount } from './accounts.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

/** Stores an account with a phone number as an earlier version did, and returns the account's id. */
async function addStored(phone: string, word: string) {
  const password = await hashPassword(word);
  let id = 0;
  await client.restart(() => {
    const state = new State(client.folder);
    ({ id } = addAccount(state, 'phone', phone, { password }));
    state.close();
  });
  return String(id);
}

const signInWithCode = async (phone: string) => {
  await client.ask('POST /auth/sms-code', { phone });
  const sent = (await client.ask('GET /__local/codes')).body as unknown as { code: string }[];
  return signIn('sms-login', { phone, code: sent.at(-1)!.code });
};

/** Signs in, and returns the id of the account, or the status of the refusal. */
async function signIn(path: 'login' | 'sms-login', proof: object) {
  const { status, body } = await client.ask(`POST /auth/${path}`, proof);
  if (status !== 200) return status;
  return (await client.ask('GET /users/me', undefined, (body.tokens as Tokens).accessToken)).body
    .id;
}

test('finds accounts whose phone number was stored with invisible characters', async () => {
  const phone = '13800138000';
  const pasted = await addStored(`\u202d${phone}\u202c`, 'pasted-pass-1');
  expect(await signIn('login', { phone, password: 'pasted-pass-1' })).toBe(pasted);
  expect(await signIn('login', { phone: '', password: 'pasted-pass-1' })).toBe(404);

  const typed = await addStored(phone, 'typed-pass-1');
  expect(await signIn('login', { phone, password: 'typed-pass-1' })).toBe(typed);
  expect(await signIn('login', { phone, password: 'pasted-pass-1' })).toBe(pasted);
  expect(await signIn('login', { phone, password: 'sample-pass-1' })).toBe(401);
  expect(await signInWithCode(phone)).toBe(typed);
});

test('opens the account with recordings if an empty one has the same phone number', async () => {
  const phone = '13800138001';
  const password = 'pasted-pass-2';
  const used = await addStored(`\u202d${phone}\u202c`, password);
  const { body } = await client.ask('POST /auth/login', { phone, password });
  const { accessToken } = body.tokens as Tokens;
  await client.ask('POST /moments', { title: 'Barn' }, accessToken);
  await addStored(phone, 'typed-pass-2');
  expect(await signInWithCode(phone)).toBe(used);
});
