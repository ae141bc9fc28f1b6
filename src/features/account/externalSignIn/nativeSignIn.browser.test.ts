/*
 * Runs the Apple and WeChat sign-ins against a simulated mobile shell and compares their outcomes.
 * Each row scripts the same plugin answers for both, then states the code, null or text key
 * expected from each.
 */
import { beforeEach, expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * The shell is installed before the modules are loaded. A static import would run first, so these
 * are dynamic.
 */
let host = installMobileShell();
const { authorizeAppleSignIn, authorizeWechat } = await import('./nativeSignIn.ts');
const { t } = await import('#i18n/texts.ts');

beforeEach(() => {
  host = installMobileShell();
});

const available = { available: true };

// Columns: name, answer of `isAvailable`, answer of `authorize`, expected Apple outcome, expected
// WeChat outcome.
test.each([
  ['a code', available, { code: 'c' }, 'c', 'c'],
  ['a cancellation', available, { cancelled: true }, null, null],
  ['an empty response', available, {}, 'appleSignIn.failed', 'login.wechatAuthorizationFailed'],
  ['an error', available, new Error(), 'appleSignIn.failed', 'login.wechatAuthorizationFailed'],
  [
    '"unavailable"',
    { available: false },
    { code: 'c' },
    'appleSignIn.unavailable',
    'login.wechatNotInstalled',
  ],
])('handles %s from the native sign-in', async (_, availability, answer, apple, wechat) => {
  for (const plugin of ['AppleSignIn', 'WechatAuth']) {
    host.answer(`${plugin}.isAvailable`, availability);
    host.answer(`${plugin}.authorize`, answer);
  }
  // Turns a rejection into its message, so that codes, null and failures can be compared alike.
  const outcomeOf = (authorization: Promise<string | null>) =>
    authorization.catch(({ message }: Error) => message);
  // The default value lets the plain code "c" pass through unchanged, while null stays null.
  const text = (key: string | null) => key && t(key, { defaultValue: key });
  expect(await outcomeOf(authorizeAppleSignIn())).toBe(text(apple));
  expect(await outcomeOf(authorizeWechat())).toBe(text(wechat));
});
