import { expect, test } from 'vitest';
import { readHarmonyHostInfo } from './harmonyHost.ts';

const page = 'https://vorlane.example';
const told = { protocolVersion: 1, platform: 'harmony', appVersion: ' 2.1 ', siteOrigin: page };
const hostTelling = (info: unknown) => ({ getInfo: () => JSON.stringify(info) });

test('accepts a valid host, and returns its version unchanged', () => {
  expect(readHarmonyHostInfo(hostTelling(told), page)).toEqual(told);
});

test.each([
  ['another protocol', { ...told, protocolVersion: 2 }, page],
  ['another platform', { ...told, platform: 'android' }, page],
  ['a blank version', { ...told, appVersion: '  ' }, page],
  ['a trailing slash', { ...told, siteOrigin: `${page}/` }, page],
  ['another site', { ...told, siteOrigin: 'https://other.example' }, page],
  ['plain http', { ...told, siteOrigin: 'http://vorlane.example' }, 'http://vorlane.example'],
  ['a list', [told], page],
])('rejects a host with %s', (_title, info, pageOrigin) => {
  expect(readHarmonyHostInfo(hostTelling(info), pageOrigin)).toBeUndefined();
});
