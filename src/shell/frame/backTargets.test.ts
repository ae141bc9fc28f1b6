/*
 * Checks three things that the frame derives from a path: its title, the way back and its main
 * tab. A second table checks on which pages narrow screens get a header. The expectations depend
 * on the real page tables, so a changed route or parent shows up here.
 */
import { expect, test } from 'vitest';
import { backTargetFor, hasMobileHeader, tabForPath } from './backTargets.ts';
import { findPageMeta } from './pageMeta.ts';

test.each([
  // path, title, the page above, the tab when the settings were entered from the timeline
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
  ['/schedules', 'schedule.title', '/profile', '/profile'],
  ['/growth', 'userMenu.growth', '/', '/'],
  ['/growth/invite', 'invitation.title', '/growth', undefined],
  ['/growthdemo', 'userMenu.growth', '/', '/'],
  ['/meetings/expo/sessions/4', undefined, '/meetings/expo', undefined],
  ['/meetings/expo/guests/Ada', undefined, '/meetings/expo', undefined],
  ['/meetings/expo/manage/sessions/4/live', undefined, '/meetings/expo/manage', undefined],
  ['/meetings/expo', undefined, undefined, undefined],
])('knows the place of %s', (path, titleKey, parent, tab) => {
  // The order of the title table matters: `/chat/settings/skills` must meet `/chat/settings`
  // before `/chat`. `/growthdemo` isn't taken for a page below `/growth`, because patterns match
  // whole segments.
  expect(findPageMeta(path)?.titleKey).toBe(titleKey);
  expect(backTargetFor(path, '/timeline')?.to).toBe(parent);
  // For `/settings/about`, the loop goes to `/settings`, then to the given `/timeline`, which is a
  // tab. `/moments/7` also has `/timeline` above it, but belongs to no tab, because the page
  // itself is marked as one without tabs.
  expect(tabForPath(path, '/timeline')).toBe(tab);
});

// `/growth/invite` has a page above it and still gets no header, so a page's own exclusion must be
// checked before its parent. `/meetings` has no parent, which matters in the shell alone.
test.each([
  ['/timeline', false, false],
  ['/chat/session-1', false, false],
  ['/growth/invite', false, false],
  ['/moments/7', true, true],
  ['/meetings', true, false],
])(
  'gives %s a header in the mini program (%s) and in the mobile shell (%s)',
  (path, web, shell) => {
    // The second argument replaces the target of the build, so one test run covers both.
    expect(hasMobileHeader(path, 'browser')).toBe(web);
    expect(hasMobileHeader(path, 'shell')).toBe(shell);
  },
);
