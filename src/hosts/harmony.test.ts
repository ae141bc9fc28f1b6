/*
 * Checks which self-descriptions of a host are accepted, with the host and the page's origin
 * passed in directly, so no window is needed.
 */
import { expect, test } from 'vitest';
import { readHarmonyHostInfo } from './harmonyHost.ts';

const page = 'https://vorlane.example';
/**
 * The version has spaces around it to show that it isn't trimmed, although one of only spaces is
 * refused.
 */
const validInfo = {
  protocolVersion: 1,
  platform: 'harmony',
  appVersion: ' 2.1 ',
  siteOrigin: page,
};
const hostWith = (info: unknown) => ({ getInfo: () => JSON.stringify(info) });

test('accepts a valid host, and returns its version unchanged', () => {
  expect(readHarmonyHostInfo(hostWith(validInfo), page)).toEqual(validInfo);
});

// Each case spoils one aspect of the valid report. For plain http the page has the same origin, so
// only the protocol can cause the rejection.
test.each([
  ['another protocol', { ...validInfo, protocolVersion: 2 }, page],
  ['another platform', { ...validInfo, platform: 'android' }, page],
  ['a blank version', { ...validInfo, appVersion: '  ' }, page],
  ['a trailing slash', { ...validInfo, siteOrigin: `${page}/` }, page],
  ['another site', { ...validInfo, siteOrigin: 'https://other.example' }, page],
  ['plain http', { ...validInfo, siteOrigin: 'http://vorlane.example' }, 'http://vorlane.example'],
  ['a list', [validInfo], page],
])('rejects a host with %s', (_title, info, pageOrigin) => {
  expect(readHarmonyHostInfo(hostWith(info), pageOrigin)).toBeUndefined();
});
