/*
 * Checks what the sign-in and account functions send, by comparing the requests recorded by a test
 * service with the expected bodies. Each row of the first table holds a call, the scripted reply,
 * the function to run and the body. The second table holds names that must be refused before a
 * request is made. The recorded requests are shared state, so they are reset before each test.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { accountApi, signInApi } from '#features/account/api.ts';

const tokens = { accessToken: 'a', refreshToken: 'r', expiresIn: 60 };
/**
 * The username has exactly eight characters, the longest that is accepted. The last test replaces
 * it with a longer one.
 */
const registration = {
  email: 'ann@example.com',
  username: 'Ann12345',
  password: 'p',
  code: '1',
  verification_id: 'v',
  invite_code: '',
  referral_code: 'abc',
};
/**
 * Matches whatever version the app reports, so that a new version doesn't break the expected
 * bodies.
 */
const client = expect.objectContaining({ appVersion: expect.any(String) });

beforeEach(() => service.reset());

test.each([
  [
    'POST /auth/email/register',
    { tokens },
    () => signInApi.register(registration),
    { ...registration, client },
  ],
  [
    'POST /auth/sms-login',
    { tokens },
    () => signInApi.smsLogin({ phone: '1', code: '2', referral: { referral_source_token: 't' } }),
    { phone: '1', code: '2', invite_code: '', referral_source_token: 't', client },
  ],
  [
    'POST /auth/oauth/complete',
    { tokens },
    () => signInApi.bindWechatPhone({ ticket: 't', phone: '1', code: '2', inviteCode: 'I' }),
    {
      ticket: 't',
      binding_proof: { provider: 'phone', verification_code: { identifier: '1', code: '2' } },
      invite_code: 'I',
      client,
    },
  ],
  [
    'POST /auth/oauth/bind',
    { id: '1' },
    () => accountApi.bindOAuthIdentity('apple', { kind: 'authorization_code', code: 'c' }),
    {
      provider: 'apple',
      credential: {
        authorization_code: { code: 'c', redirect_uri: '', code_verifier: '', nonce: '' },
      },
    },
  ],
  [
    'POST /auth/email/send-code',
    {},
    () => signInApi.sendEmailCode('ann@example.com', 'reset_password'),
    { email: 'ann@example.com', scene: 'EMAIL_CODE_SCENE_RESET_PASSWORD' },
  ],
  [
    'POST /auth/email/bind',
    { id: '1' },
    () => accountApi.bindEmail({ email: 'e', code: 'c', verificationId: 'v' }),
    { email: 'e', code: 'c', password: '', verification_id: 'v' },
  ],
  [
    'PUT /users/me/avatar',
    { id: '1' },
    () => accountApi.updateMyAvatar(new Blob(['hi'])),
    { data: 'aGk=', mime_type: 'image/png' },
  ],
  [
    'POST /users/me/onboarding/answers',
    {},
    () =>
      accountApi.submitUserOnboardingAnswer({
        step: 'interests',
        interests: ['chess'],
        topics: ['travel_life'],
      }),
    {
      clientStep: 'USER_ONBOARDING_STEP_INTERESTS',
      interests: { interests: ['chess'], topics: ['INTEREST_TOPIC_TRAVEL_LIFE'] },
    },
  ],
])('%s is sent with the expected body', async (call, reply, ask, body) => {
  // Script the reply first, because `ask` sends its request at once.
  await service.script(call, { status: 200, body: reply });
  await ask();
  // The list must hold exactly one request. Its other properties may vary, but an additional field
  // with a value in the body fails the test.
  expect(await service.requests()).toEqual([expect.objectContaining({ call, body })]);
});

// Spaces at the ends count: ' Ann1234 ' has nine characters, though only seven without them.
test.each([
  () => signInApi.register({ ...registration, username: ' Ann1234 ' }),
  () => accountApi.updateMe({ username: 'Ann123456' }),
  () => accountApi.submitUserOnboardingAnswer({ step: 'basic_profile', display_name: 'Ann123456' }),
])('rejects a name that is too long before sending the request: %s', async (ask) => {
  // The message must contain the limit, which tells this error from an unrelated failure.
  await expect(ask()).rejects.toThrow('8');
  expect(await service.requests()).toEqual([]);
});
