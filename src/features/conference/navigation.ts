import { pathParams } from '#routing/pages.ts';
import { appRoutes, isWithin } from '#routing/paths.ts';

const sessionPage = appRoutes.conferenceSession(':slug', ':sessionId');
const broadcastConsole = appRoutes.conferenceRecord(':slug', ':sessionId');

export const isConferencePath = (path: string): boolean => isWithin(path, appRoutes.conferences);

export const isConferenceBroadcastRoute = (path: string): boolean =>
  pathParams(broadcastConsole, path) !== undefined;

/** Whether a path leads to a session or to the console of its broadcast. These pages fill the whole frame. */
export const needsConferenceChrome = (path: string): boolean =>
  isConferenceBroadcastRoute(path) || pathParams(sessionPage, path) !== undefined;
