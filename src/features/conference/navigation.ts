import { matchPath } from 'react-router';
import { appRoutes, isWithin } from '#routing/paths.ts';

const sessionPage = '/meetings/:slug/sessions/:sessionId';
const broadcastConsole = '/meetings/:slug/manage/sessions/:sessionId/live';

export const isConferencePath = (path: string): boolean => isWithin(path, appRoutes.conferences);

export const isConferenceBroadcastRoute = (path: string): boolean =>
  matchPath(broadcastConsole, path) !== null;

/** Whether the page of a session takes the whole frame for itself. */
export const needsConferenceChrome = (path: string): boolean =>
  isConferenceBroadcastRoute(path) || matchPath(sessionPage, path) !== null;

/** Where the way back leads from a page that takes the whole frame. */
export function conferenceBackTarget(path: string) {
  const broadcast = matchPath(broadcastConsole, path)?.params;
  if (broadcast) {
    return {
      to: `/meetings/${broadcast.slug}/manage`,
      labelKey: 'conference.navigation.management',
      newTab: true,
    } as const;
  }
  const session = matchPath(sessionPage, path)?.params;
  return (
    session &&
    ({ to: `/meetings/${session.slug}`, labelKey: 'conference.navigation.home' } as const)
  );
}
