/*
 * Finds the title and the code of a page by comparing its path with an ordered list of patterns.
 * The first match wins, so a specific pattern has to stand before the general one that also covers
 * it, as `/growth/invite` does before `/growth`. The sections of the settings are spread into the
 * list from the routing table, ahead of `/settings`.
 */
import { matchPath } from 'react-router';
import { settingsSections } from '#routing/paths.ts';
import type { TextKey } from '#texts/keys.ts';

interface PageMeta {
  /**
   * A pattern for `matchPath`, which may have parameters such as `:id`. Unless `end` is set, it
   * also covers the paths below it. `/` needs `end`, because it comes first and would otherwise
   * match every path.
   */
  path: string;
  /** Only this path, and none below it. */
  end?: boolean;
  titleKey: TextKey;
  /**
   * Literal text that isn't translated. It isn't unique: `/settings` and its sections share one
   * code.
   */
  code: string;
}

/** The pages of the frame with their titles. The first that matches counts. */
const layoutPageMeta: PageMeta[] = [
  { path: '/', end: true, titleKey: 'nav.record', code: 'INPUT / READY' },
  { path: '/timeline', titleKey: 'nav.timeline', code: 'MOMENTS' },
  { path: '/moments/:id', titleKey: 'topbar.detail', code: 'MOMENT' },
  { path: '/chat/settings', titleKey: 'assistant.settings.title', code: 'ASSISTANT / SETTINGS' },
  { path: '/chat', titleKey: 'nav.chat', code: 'PROFILE / CHAT' },
  { path: '/project-invitations/:token', titleKey: 'projects.join.title', code: 'PROJECTS / JOIN' },
  { path: '/projects', titleKey: 'projects.title', code: 'PROJECTS' },
  { path: '/profile', titleKey: 'nav.profile', code: 'PROFILE / PRIVATE' },
  { path: '/suggestions', titleKey: 'topbar.notifications', code: 'NOTIFICATIONS' },
  { path: '/announcements', titleKey: 'announcements.title', code: 'ANNOUNCEMENTS' },
  { path: '/settings/microphone', titleKey: 'microphone.settings', code: 'SETTINGS / MICROPHONE' },
  ...settingsSections.map(({ path, titleKey }) => ({ path, titleKey, code: 'SETTINGS / USER' })),
  { path: '/settings/voiceprint', titleKey: 'settings.voiceprint', code: 'SETTINGS / VOICEPRINT' },
  { path: '/settings', titleKey: 'settings.title', code: 'SETTINGS / USER' },
  { path: '/schedules', titleKey: 'schedule.title', code: 'SCHEDULES' },
  { path: '/growth/invite', titleKey: 'invitation.title', code: 'INVITATION' },
  { path: '/growth', titleKey: 'userMenu.growth', code: 'GROWTH' },
  { path: '/growthdemo', titleKey: 'userMenu.growth', code: 'GROWTH / DEMO' },
  { path: '/knowledge', titleKey: 'knowledge.title', code: 'KNOWLEDGE' },
  { path: '/enterprise/knowledge', titleKey: 'enterprise.title', code: 'ENTERPRISE / KNOWLEDGE' },
];

/**
 * `end` is passed explicitly because `matchPath` takes it as true by default. `/chat/session-1`
 * thus fails on `/chat/settings` and matches `/chat`. The path must come without its query, and a
 * path that no pattern covers, such as `/meetings/expo`, gives `undefined`.
 */
export const findPageMeta = (path: string): PageMeta | undefined =>
  layoutPageMeta.find((page) => matchPath({ path: page.path, end: page.end ?? false }, path));
