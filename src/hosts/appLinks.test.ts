/*
 * Checks which links may open a path in the app, and which are refused with undefined. Links
 * arrive as app scheme addresses, site addresses, bare paths or JSON text, and the table runs each
 * through linkValuePath. The later tests cover lists of links and a desktop shell with a public
 * origin of its own.
 */
import { expect, test, vi } from 'vitest';
import { linkValuePath, pendingLinkPaths } from './appLinks.ts';

// vi.hoisted runs before the imports, so the vorlaneBuild global is in place when appLinks.ts is
// loaded.
vi.hoisted(() => {
  const site = 'https://vorlane.example';
  const vorlaneBuild = { target: 'shell', siteOrigin: site, apiOrigin: site };
  Object.assign(globalThis, { vorlaneBuild });
});

/**
 * 24 characters, including the two signs _ and -. The table also has a token of 19 letters, which
 * is refused.
 */
const token = 'abcdefghijklmnopqrst_-42';
const share = `/share/${token}`;

test.each([
  ['vorlane://record', '/'],
  ['vorlane://portrait?x=1', '/profile'],
  ['vorlane://settings', undefined],
  ['vorlane://constructor', undefined],
  ['vorlane:record', undefined],
  [`vorlane://share/${token}`, share],
  ['vorlane://share/abcdefghijklmnopqrs', undefined],
  [`vorlane://share?token=${token}`, share],
  [`vorlane://share?scene=${token}`, share],
  [`vorlane://share?token=${token}&token=${token}`, undefined],
  [`vorlane://share?url=${encodeURIComponent(`https://vorlane.example${share}`)}`, share],
  [`vorlane://share?url=${encodeURIComponent(`https://other.example${share}`)}`, undefined],
  [`https://vorlane.example${share}`, share],
  [`https://vorlane.example${share}?fbclid=IwAR0`, share],
  [`https://vorlane.example/chat?fbclid=IwAR0`, undefined],
  ['https://vorlane.example/app/?path=/chat', '/chat'],
  ['https://vorlane.example/app/?path=/settings', undefined],
  ['https://vorlane.example/app/?path=/chat#', undefined],
  ['https://me@vorlane.example/app/?path=/chat', undefined],
  ['https://vorlane.example:8443/app/?path=/chat', undefined],
  ['https://vorlane.example:443/app/?path=/chat', '/chat'],
  ['http://vorlane.example/app/?path=/chat', undefined],
  ['/timeline', '/timeline'],
  ['/settings', undefined],
  [` {"token": "${token}"}`, share],
  [`{"url": "vorlane://chat", "token": "${token}"}`, '/chat'],
  ['{"path": "/timeline"}', '/timeline'],
  ['{"path": "/timeline", "n": 1}', undefined],
  ['["/timeline"]', undefined],
  [`/timeline${' '.repeat(4096)}`, undefined],
  [42, undefined],
])('%s opens %s', (value, path) => {
  expect(linkValuePath({ value })).toBe(path);
});

test('returns the paths of several links, and leaves out invalid ones', () => {
  const links = [
    { kind: 'link', value: '/chat' },
    { value: '/chat' },
    { kind: 'link', value: 'x' },
  ];
  // The two links to /chat give one path, whether or not they carry a kind, and x is dropped.
  expect(pendingLinkPaths({ links })).toEqual(['/chat']);
  // Entries under paths come back as they are, even one that is no known page.
  expect(pendingLinkPaths({ paths: ['/anything'] })).toEqual(['/anything']);
  expect(pendingLinkPaths(null)).toEqual([]);
});

test('a desktop shell that serves the client from another origin opens links of its public site', () => {
  const info = { publicOrigin: 'https://public.example' };
  vi.stubGlobal('appshell', { platform: 'desktop', info, plugins: {} });
  const link = { value: `https://public.example${share}` };
  expect(linkValuePath(link)).toBe(share);
  // This removes the appshell stub but keeps vorlaneBuild, which was not set through stubGlobal.
  // The same link is then refused, so the public origin must be read at each call and not once at
  // import.
  vi.unstubAllGlobals();
  expect(linkValuePath(link)).toBeUndefined();
});
