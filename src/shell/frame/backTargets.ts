import { matchPath } from 'react-router';
import { appRoutes, isWithin, settingsSections } from '#routing/paths.ts';
import { conferenceBackTarget } from '#features/conference/navigation.ts';
import { buildConfig } from '#base/buildConfig.ts';
import type { TextKey } from '#texts/keys.ts';

/** The page above another one. */
export interface BackTarget {
  to: string;
  /** Names the way back, if it is not simply "Back". */
  labelKey?: TextKey;
  newTab?: boolean;
}

/** The four places from which everything else is reached. */
export const tabPaths: string[] = [
  appRoutes.record,
  appRoutes.timeline,
  appRoutes.chat,
  appRoutes.profile,
];

const parents: Record<string, string> = {
  '/settings/voiceprint': appRoutes.settingsRecording,
  '/settings/microphone': appRoutes.settingsRecording,
  ...Object.fromEntries(settingsSections.map(({ path }) => [path, appRoutes.settings])),
  '/projects': appRoutes.chat,
  '/suggestions': appRoutes.profile,
  '/announcements': appRoutes.profile,
  '/schedules': appRoutes.profile,
  '/knowledge': appRoutes.profile,
  '/enterprise/knowledge': appRoutes.settings,
  '/growth/invite': appRoutes.growth,
  '/growth': appRoutes.home,
};

/** Matches the paths of the pattern and all below it. */
const matchWithin = (pattern: string, path: string) =>
  matchPath({ path: pattern, end: false }, path);

const isAssistantSettings = (path: string): boolean => isWithin(path, appRoutes.assistantSettings);

export const isChatThreadPath = (path: string): boolean =>
  matchPath('/chat/:sessionId', path) !== null && !isAssistantSettings(path);

/** Where the way back leads; the settings go back to the tab from which they were entered. */
export function backTargetFor(
  path: string,
  settingsParent: string = appRoutes.profile,
): BackTarget | undefined {
  if (matchPath('/moments/:id', path)) return { to: appRoutes.timeline };
  if (isAssistantSettings(path) || isChatThreadPath(path)) return { to: appRoutes.chat };
  if (path === appRoutes.settings) return { to: settingsParent };
  const parent = parents[path];
  if (parent) return { to: parent };
  const { projectId } = matchWithin('/projects/:projectId/threads', path)?.params ?? {};
  if (projectId) return { to: `/projects/${projectId}/chat` };
  if (matchWithin('/projects/:projectId', path) || matchPath('/project-invitations/:token', path))
    return { to: appRoutes.projects };
  if (path.startsWith(appRoutes.growthDemo)) return { to: appRoutes.home };
  const conference = conferenceBackTarget(path);
  if (conference) return conference;
  const [area, slug, ...below] = path.split('/').filter(Boolean);
  return area === 'meetings' && below.length > 0 ? { to: `/meetings/${slug}` } : undefined;
}

/** The tab that a page belongs to, found along the way back; a moment and an invitation belong to none. */
export function tabForPath(path: string, settingsParent?: string): string | undefined {
  if (matchPath('/moments/:id', path) || matchPath(appRoutes.growthInvite, path)) return undefined;
  let current = path;
  for (let step = 0; step < 4; step++) {
    if (tabPaths.includes(current)) return current;
    const back = backTargetFor(current, settingsParent);
    if (!back || back.newTab) return undefined;
    current = back.to;
  }
  return undefined;
}

const headerlessPaths = [...tabPaths, appRoutes.growthInvite];

/** Whether the page has a header on narrow screens. In the mobile shell only a page with a way back has one. */
export function hasMobileHeader(path: string, target: string = buildConfig.target): boolean {
  if (headerlessPaths.includes(path) || isChatThreadPath(path)) return false;
  return target !== 'shell' || backTargetFor(path) !== undefined;
}
