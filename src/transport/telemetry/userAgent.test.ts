/*
 * Checks the system, device class and model that are read from user agents, with tables of
 * shortened samples.
 */
import { expect, test } from 'vitest';
import { androidDeviceModel, deviceClassFromUserAgent, parseUserAgentOs } from './userAgent.ts';

// The macOS pattern accepts digits and underscores only, so "10.15" stops at the dot and gives
// "10". Chrome OS matches no pattern, so its name is the hint in lower case.
test.each([
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 'MacIntel', 'macos', '10.15.7'],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10.15)', 'MacIntel', 'macos', '10'],
  ['(iPhone; CPU iPhone OS 17_2 like Mac OS X)', 'iPhone', 'ios', '17.2'],
  ['(iPad; CPU OS 16_1 like Mac OS X)', 'iPad', 'ios', '16.1'],
  ['(Windows NT 10.0; Win64; x64)', 'Win32', 'windows', '10.0'],
  ['(Linux; Android 13; Pixel 7)', 'Linux armv81', 'android', '13'],
  ['(X11; Linux x86_64)', '', 'linux', ''],
  ['(X11; CrOS x86_64)', 'Chrome OS', 'chrome os', ''],
])('reads the system from %s (hint: %s)', (userAgent, hint, name, version) => {
  expect(parseUserAgentOs(userAgent, hint)).toEqual({ name, version });
});

// Android without "Mobile" counts as a tablet unless the hint is true. An iPad stays a tablet
// despite "Mobile", because that check comes first.
test.each([
  ['Linux; Android 13; SM-X900', undefined, 'tablet'],
  ['Linux; Android 13; SM-X900', true, 'phone'],
  ['Linux; Android 13; Pixel 7) Mobile', false, 'phone'],
  ['iPad; CPU OS 16_1) Mobile/15E148', undefined, 'tablet'],
  ['iPhone; CPU iPhone OS 17_2', undefined, 'phone'],
  ['Windows NT 10.0', false, 'desktop'],
])('%s (hint: %s) is a %s', (userAgent, hint, deviceClass) => {
  expect(deviceClassFromUserAgent(userAgent, hint)).toBe(deviceClass);
});

// A language tag such as "en-us" after the version is skipped, and the model ends before "Build/".
test.each([
  ['(Linux; Android 13; Pixel 7 Build/TQ3A)', 'Pixel 7'],
  ['(Linux; Android 4.4; en-us; Nexus 5 Build/KOT49H)', 'Nexus 5'],
  ['(Linux; U; Android 9; zh-cn; MI 8 Build/PKQ1)', 'MI 8'],
  ['(Linux; Android 14; Pixel 8 Pro)', 'Pixel 8 Pro'],
  ['(Windows NT 10.0)', ''],
])('%s is the model "%s"', (userAgent, model) => {
  expect(androidDeviceModel(userAgent)).toBe(model);
});
