import { pathParams } from '#routing/pages.ts';
import { appRoutes, isWithin } from '#routing/paths.ts';

const sessionPage = appRoutes.conferenceSession(':slug', ':sessionId');
const broadcastConsole = appRoutes.conferenceRecord(':slug', ':sessionId');

export const isConferencePath = (path: string): boolean => isWithin(path, appRoutes.conferences);

export const isConferenceBroadcastRoute = (path: string): boolean =>
  pathParams(broadcastConsole, path) !== undefined;

/** Whether the page of a session takes the whole frame for itself. */
export const needsConferenceChrome = (path: string): boolean =>
  isConferenceBroadcastRoute(path) || pathParams(sessionPage, path) !== undefined;
