/*
 * Pins the oldest supported browser versions with user agents on both sides of each limit, and
 * checks that a missing CSS feature rules out any of them.
 */
import { expect, test, vi } from 'vitest';
import { isSupportedBrowser } from './browserSupport.ts';

const safariOn = (system: string, version: string) =>
  `Mozilla/5.0 (${system}) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/${version} Safari/605.1.15`;

// On iPhone and iPad the system's version decides, not Safari's: iOS 16_3 fails despite
// Version/17.0, and 17_0 passes despite Version/16.0. On the Mac, Version decides.
test.each([
  [safariOn('iPhone; CPU iPhone OS 16_3 like Mac OS X', '17.0'), false],
  [safariOn('iPhone; CPU iPhone OS 16_4 like Mac OS X', '16.4'), true],
  [safariOn('iPad; CPU OS 17_0 like Mac OS X', '16.0'), true],
  [safariOn('iPhone', '17.0'), false],
  ['Mozilla/5.0 (Windows NT 10.0) AppleWebKit/537.36 Chrome/110.0.0.0 Safari/537.36', false],
  [
    'Mozilla/5.0 (Windows NT 10.0) AppleWebKit/537.36 Chrome/111.0.0.0 Safari/537.36 Edg/111.0',
    true,
  ],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:127.0) Gecko/20100101 Firefox/127.0', false],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:128.0) Gecko/20100101 Firefox/128.0', true],
  [safariOn('Macintosh; Intel Mac OS X 10_15_7', '16.3'), false],
  [safariOn('Macintosh; Intel Mac OS X 10_15_7', '16.4'), true],
  ['An unknown browser', true],
])('supports %s: %s', (userAgent, expected) => {
  vi.stubGlobal('CSS', { supports: () => true });
  expect(isSupportedBrowser(userAgent)).toBe(expected);
  // Now only color is supported, so even an accepted or unknown user agent must be turned down.
  vi.stubGlobal('CSS', { supports: (property: string) => property === 'color' });
  expect(isSupportedBrowser(userAgent)).toBe(false);
});
