import { service } from '#transport/testService.ts';
import { beforeEach, expect, test } from 'vitest';
import { apiFacade } from '#transport/calls/facade.ts';

const tokens = { accessToken: 'a', refreshToken: 'r', expiresIn: 60 };
const registration = {
  email: 'ann@example.com',
  username: 'Ann12345',
  password: 'p',
  code: '1',
  verification_id: 'v',
  invite_code: '',
  referral_code: 'abc',
};
const client = expect.objectContaining({ appVersion: expect.any(String) });

beforeEach(service.reset);

test.each([
  [
    'POST /auth/email/register',
    { tokens },
    () => apiFacade.register(registration),
    { ...registration, client },
  ],
  [
    'POST /auth/sms-login',
    { tokens },
    () => apiFacade.smsLogin({ phone: '1', code: '2', referral: { referral_source_token: 't' } }),
    { phone: '1', code: '2', invite_code: '', referral_source_token: 't', client },
  ],
  [
    'POST /auth/oauth/complete',
    { tokens },
    () => apiFacade.bindWechatPhone({ ticket: 't', phone: '1', code: '2', inviteCode: 'I' }),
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
    () => apiFacade.bindOAuthIdentity('apple', { kind: 'authorization_code', code: 'c' }),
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
    () => apiFacade.sendEmailCode('ann@example.com', 'reset_password'),
    { email: 'ann@example.com', scene: 'EMAIL_CODE_SCENE_RESET_PASSWORD' },
  ],
  [
    'POST /auth/email/bind',
    { id: '1' },
    () => apiFacade.bindEmail({ email: 'e', code: 'c', verificationId: 'v' }),
    { email: 'e', code: 'c', password: '', verification_id: 'v' },
  ],
  [
    'PUT /users/me/avatar',
    { id: '1' },
    () => apiFacade.updateMyAvatar(new Blob(['hi'])),
    { data: 'aGk=', mime_type: 'image/png' },
  ],
  [
    'POST /users/me/onboarding/answers',
    {},
    () =>
      apiFacade.submitUserOnboardingAnswer({
        step: 'interests',
        interests: ['chess'],
        topics: ['travel_life'],
      }),
    {
      clientStep: 'USER_ONBOARDING_STEP_INTERESTS',
      interests: { interests: ['chess'], topics: ['INTEREST_TOPIC_TRAVEL_LIFE'] },
    },
  ],
])('%s sends what the service reads', async (call, reply, ask, body) => {
  await service.script(call, { status: 200, body: reply });
  await ask();
  expect(await service.requests()).toEqual([expect.objectContaining({ call, body })]);
});

test.each([
  () => apiFacade.register({ ...registration, username: ' Ann1234 ' }),
  () => apiFacade.updateMe({ username: 'Ann123456' }),
  () => apiFacade.submitUserOnboardingAnswer({ step: 'basic_profile', display_name: 'Ann123456' }),
])('refuses a name that is too long before anything is sent: %s', async (ask) => {
  await expect(ask()).rejects.toThrow('8');
  expect(await service.requests()).toEqual([]);
});
