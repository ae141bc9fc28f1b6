import { beforeEach, expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

let host = installMobileShell();
const { authorizeAppleSignIn, authorizeWechat } = await import('./nativeSignIn.ts');
const { t } = await import('#i18n/texts.ts');

beforeEach(() => {
  host = installMobileShell();
});

const available = { available: true };

test.each([
  ['a code', available, { code: 'c' }, 'c', 'c'],
  ['that the user cancelled', available, { cancelled: true }, null, null],
  ['nothing', available, {}, 'appleSignIn.failed', 'login.wechatAuthorizationFailed'],
  ['a failure', available, new Error(), 'appleSignIn.failed', 'login.wechatAuthorizationFailed'],
  [
    'that it cannot',
    { available: false },
    { code: 'c' },
    'appleSignIn.unavailable',
    'login.wechatNotInstalled',
  ],
])('the phone answers with %s', async (_, availability, answer, apple, wechat) => {
  for (const plugin of ['AppleSignIn', 'WechatAuth']) {
    host.answer(`${plugin}.isAvailable`, availability);
    host.answer(`${plugin}.authorize`, answer);
  }
  const outcomeOf = (authorization: Promise<string | null>) =>
    authorization.catch(({ message }: Error) => message);
  const text = (key: string | null) => key && t(key, { defaultValue: key });
  expect(await outcomeOf(authorizeAppleSignIn())).toBe(text(apple));
  expect(await outcomeOf(authorizeWechat())).toBe(text(wechat));
});
