/*
 * Checks what the application derives from an address alone: title, parent page, active tab,
 * mobile header, page identity and route pattern. Nothing is rendered. Each table row is one case,
 * run against the real routes, so a changed route shows up here as a wrong row.
 */
import { createMemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { navigateThrough } from '#routing/navigation.ts';
import { pageAt, patternAt } from '#routing/pages.ts';
import { hasMobileHeader, parentPath, tabForPath } from '#shell/frame/backTargets.ts';
import { routes } from './routes.tsx';

// The functions under test take a path but no router, so the routes are registered once, before
// the tests run.
navigateThrough(createMemoryRouter(routes));

test.each([
  // path, title, parent page, active tab if the settings were opened from the timeline
  ['/', 'nav.record', undefined, '/'],
  ['/timeline', 'nav.timeline', undefined, '/timeline'],
  ['/moments/7', 'topbar.detail', '/timeline', undefined],
  ['/chat/session-1', 'nav.chat', '/chat', '/chat'],
  ['/chat/settings/skills', 'assistant.settings.title', '/chat', '/chat'],
  ['/projects/a%20b/threads/1', 'projects.title', '/projects/a%20b/chat', '/chat'],
  ['/projects/p/files', 'projects.title', '/projects', '/chat'],
  ['/project-invitations/token', 'projects.join.title', '/projects', '/chat'],
  ['/settings', 'settings.title', '/timeline', '/timeline'],
  ['/settings/about', 'settings.about', '/settings', '/timeline'],
  ['/settings/voiceprint', 'settings.voiceprint', '/settings/recording', '/timeline'],
  ['/enterprise/knowledge', 'enterprise.title', '/settings', '/timeline'],
  ['/growth', 'ui2.exploration.title', '/', '/'],
  ['/growth/invite', 'invitation.title', '/growth', undefined],
  ['/meetings/expo/sessions/4', 'conference.minutesReady', '/meetings/expo', undefined],
  [
    '/meetings/expo/manage/sessions/4/live',
    'conference.media.publisherTitle',
    '/meetings/expo/manage',
    undefined,
  ],
  ['/meetings/expo', 'conference.conferenceInfo', '/meetings', undefined],
  ['/meetings/manage', 'userMenu.conferences', '/', undefined],
  ['/nowhere/at/all', 'common.pageNotFound', undefined, undefined],
])('finds the title, the parent and the tab of %s', (path, title, parent, tab) => {
  // Titles are keys of texts. An unknown address still has a page, the one titled
  // `common.pageNotFound`.
  expect(pageAt(path)?.title).toBe(title);
  // The second argument is the page from which the settings were opened. It is the parent of
  // `/settings`, while `/settings/about` leads to `/settings` first. Parents keep the encoding of
  // the address, so `a%20b` stays as it is.
  expect(parentPath(path, '/timeline')).toBe(parent);
  // Undefined means that no tab is active, as for `/moments/7`. All the settings pages keep the
  // tab they were opened from, here `/timeline`.
  expect(tabForPath(path, '/timeline')).toBe(tab);
});

test.each([
  ['/timeline', false, false],
  ['/chat/session-1', false, false],
  ['/growth/invite', false, false],
  ['/moments/7', true, true],
  ['/meetings', true, true],
  ['/nowhere', true, false],
])('%s has a mobile header: %s in the browser, %s in the mobile shell', (path, web, shell) => {
  // `/nowhere` is the row that tells the two hosts apart: it has the header in the browser but not
  // in the shell.
  expect(hasMobileHeader(path, 'browser')).toBe(web);
  expect(hasMobileHeader(path, 'shell')).toBe(shell);
});

test.each([
  ['/chat', '/chat/1', true],
  ['/chat/1', '/projects/p/threads/1', false],
  ['/projects/p/threads', '/projects/p/threads/1', true],
  ['/projects/p/threads/1', '/projects/q/threads/1', false],
  ['/chat', '/chat/settings', false],
  ['/settings', '/settings/about', true],
  ['/settings', '/settings/microphone', false],
  ['/meetings', '/meetings/expo', true],
  ['/meetings/expo', '/meetings/expo/sessions/4', false],
])('going from %s to %s keeps the page mounted: %s', (from, to, stays) => {
  // An equal key means the same page. `/chat` and `/chat/1` share one, but the same thread number
  // in projects `p` and `q` doesn't. Rows need addresses that have a page, because two undefined
  // keys would also be equal.
  expect(pageAt(from)?.key === pageAt(to)?.key).toBe(stays);
});

test.each([
  ['/share/a-secret', '/share/:token'],
  ['/share/a-secret/', '/share/:token'],
  ['/project-invitations/a-secret', '/project-invitations/:token?'],
  ['/nowhere/a-secret', '*'],
])('replaces the secret in the path %s', (path, pattern) => {
  // The pattern names the parameter instead of its value, so `a-secret` never appears in it. A
  // slash at the end makes no difference, and an unknown address becomes `*` as a whole.
  expect(patternAt(path)).toBe(pattern);
});
