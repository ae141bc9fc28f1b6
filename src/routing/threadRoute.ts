import { pathParams } from './pages.ts';
import { appRoutes } from './paths.ts';

/** Where a thread of the assistant is: in a project or not, and which one, if one is open. */
export interface ThreadRoute {
  projectId?: string;
  threadId?: string;
}

/** Nothing for a path that shows no thread; the assistant's settings are none. */
export function parseThreadRoute(path: string): ThreadRoute | undefined {
  if (path === appRoutes.assistantSettings) return undefined;
  return (
    pathParams(appRoutes.chatThread(':threadId?'), path) ??
    pathParams(appRoutes.projectThread(':projectId', ':threadId?'), path)
  );
}

export const isThreadRoute = (path: string): boolean => parseThreadRoute(path) !== undefined;

/** Where the threads of a project are, or the personal ones. */
export const threadsHome = (projectId?: string): string =>
  projectId ? appRoutes.projectThreads(projectId) : appRoutes.chat;

/** Nothing for a thread that the service doesn't know yet. */
export function threadPath({
  threadId,
  projectId,
}: {
  threadId?: string;
  projectId?: string;
}): string | undefined {
  if (!threadId) return undefined;
  return projectId ? appRoutes.projectThread(projectId, threadId) : appRoutes.chatThread(threadId);
}

/** Where a thread stands whose first question has not arrived. The key names it as long as the page lives. */
export const unsentThreadPath = (key: string, projectId?: string): string =>
  `${threadsHome(projectId)}?unsent=${key}`;

export const unsentThreadIn = (query: string): string | null =>
  new URLSearchParams(query).get('unsent');

/** Where a link of the old form leads, which names the thread and a message in its query. */
export function legacyThreadLink(query: string): string | undefined {
  const parameters = new URLSearchParams(query);
  const session = parameters.get('session')?.trim();
  return session ? appRoutes.chatThread(session, parameters.get('message') ?? '') : undefined;
}
