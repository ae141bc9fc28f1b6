/*
 * Covers a version that is trimmed and joined to the type, one that already names it, and a blank
 * one.
 */
import { expect, test } from 'vitest';
import { pushDeviceName } from './pushDeviceName.ts';

test.each([
  ['apns', ' 18.2 ', 'iPhone · 18.2'],
  ['fcm', 'android 15', 'android 15'],
  ['fcm', ' ', 'Android'],
] as const)('returns the name of a phone (%s, "%s"): %s', (platform, os_version, name) => {
  expect(pushDeviceName({ platform, os_version })).toBe(name);
});
