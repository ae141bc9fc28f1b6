/*
 * Checks `capabilitiesOf` by way of `offer`, which reduces its result to the names of the
 * capabilities that are true. The expected lists must follow the order in which `capabilitiesOf`
 * writes its fields, because `toEqual` compares arrays by position.
 */
import { expect, test } from 'vitest';
import type { ProviderCapability } from '#features/account/session/authConfig.ts';
import { capabilitiesOf } from './capabilities.ts';

/**
 * With `apple` false here, the last row of the table gets no `apple` although the service enables
 * it.
 */
const browser = { wechat: true, apple: false, miniProgram: false };

const way = (provider: string, flags = ''): ProviderCapability => ({
  provider,
  login_enabled: flags.includes('login'),
  registration_enabled: flags.includes('register'),
  binding_enabled: false,
  code_delivery_enabled: flags.includes('code'),
});

const offer = (ways: ProviderCapability[], { sms = false, wechat = false } = {}) => {
  const config = { edition: 'personal', invite_required: false, provider_capabilities: ways };
  const can = capabilitiesOf({ ...config, providers: { sms, wechat, feishu: false } }, browser);
  return Object.entries(can).flatMap(([name, allowed]) => (allowed ? [name] : []));
};

// Rows about other providers include `way('email')` without flags, because a missing email entry
// leaves password sign-in on, as the first row shows.
test.each([
  { ways: [], can: ['passwordSignIn'] },
  { ways: [way('email')], can: [] },
  { ways: [way('email', 'login code')], can: ['codeSignIn', 'passwordSignIn'] },
  { ways: [way('email', 'code')], can: [] },
  { ways: [way('email', 'register code')], can: ['emailRegistration'] },
  { ways: [way('email', 'register')], can: [] },
  { ways: [way('email'), way('phone', 'login')], can: ['passwordSignIn'] },
  {
    ways: [way('email'), way('phone', 'login register code')],
    can: ['codeSignIn', 'passwordSignIn', 'phoneRegistration'],
  },
  { ways: [way('email'), way('apple', 'login'), way('wechat', 'login')], can: ['wechat'] },
])('for the providers $ways, the sign-in page offers $can', ({ ways, can }) => {
  expect(offer(ways)).toEqual(can);
});

test("uses the older provider flags if the service doesn't describe a provider", () => {
  const providers = { sms: true, wechat: true };
  expect(offer([way('email')], providers)).toEqual(['codeSignIn', 'wechat']);
  // Providers that are described without flags win over `sms` and `wechat`, so nothing is left.
  expect(offer([way('email'), way('phone'), way('wechat')], providers)).toEqual([]);
});
