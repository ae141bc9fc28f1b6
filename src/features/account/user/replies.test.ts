/*
 * Checks how three replies become the application's own values: the sign-in configuration, the
 * result of an external sign-in, and the account.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { OAuthLoginResponseSchema } from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { UserAccountSchema } from '#schema/vorlane/identity/v1/user_pb.ts';
import { readAuthConfig } from '../session/authConfig.ts';
import { toLoginResult } from '../externalSignIn/loginResult.ts';
import { toUser } from './userMessages.ts';

test('derives the capabilities from the provider flags of an older service', () => {
  // The reply has no capabilities of its own. Phone is still listed, but with login disabled.
  const reply = { edition: 'personal', providers: { wechat: true } };
  const { provider_capabilities } = readAuthConfig(reply);
  expect(provider_capabilities).toMatchObject([
    { provider: 'phone', login_enabled: false, code_delivery_enabled: false },
    { provider: 'wechat', login_enabled: true, registration_binding_provider: 'phone' },
  ]);
});

test('returns the ticket for a new identity, and fails if the ticket is missing', () => {
  const read = (onboarding: object) =>
    toLoginResult(fromJson(OAuthLoginResponseSchema, { onboarding }));
  // The reply holds only the ticket and the lifetime, so the empty provider and `false` stand for
  // fields that weren't sent.
  expect(read({ ticket: 't', expiresInSeconds: 600 })).toEqual({
    kind: 'binding',
    bindingTicket: 't',
    requiredBindingProvider: '',
    inviteRequired: false,
    expiresInSeconds: 600,
  });
  expect(() => read({ ticket: '' })).toThrow('wechat login result is required');
});

test('rejects an account without an id', () => {
  // The id '0' is read as a falsy zero, so `toUser` treats the account as missing although it has
  // a username.
  const account = fromJson(UserAccountSchema, { id: '0', username: 'Sam' });
  expect(() => toUser(account)).toThrow('Invalid API response: user is required');
});
