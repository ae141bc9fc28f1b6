import { matchPath } from 'react-router';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes, isWithin } from '#routing/paths.ts';

const sessionPage = pathPattern(appRoutes.conferenceSession(':slug', ':sessionId'));
const broadcastConsole = pathPattern(appRoutes.conferenceRecord(':slug', ':sessionId'));

export const isConferencePath = (path: string): boolean => isWithin(path, appRoutes.conferences);

export const isConferenceBroadcastRoute = (path: string): boolean =>
  matchPath(broadcastConsole, path) !== null;

/** Whether the page of a session takes the whole frame for itself. */
export const needsConferenceChrome = (path: string): boolean =>
  isConferenceBroadcastRoute(path) || matchPath(sessionPage, path) !== null;
