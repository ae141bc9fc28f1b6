import { pathParams } from './pages.ts';
import { appRoutes } from './paths.ts';

/** The project and the thread in a path. Both are optional. */
export interface ThreadRoute {
  projectId?: string;
  threadId?: string;
}

/** Returns undefined if the path shows no thread. The assistant's settings are below "/chat", but are no thread. */
export function parseThreadRoute(path: string): ThreadRoute | undefined {
  if (path === appRoutes.assistantSettings) return undefined;
  return (
    pathParams(appRoutes.chatThread(':threadId?'), path) ??
    pathParams(appRoutes.projectThread(':projectId', ':threadId?'), path)
  );
}

export const isThreadRoute = (path: string): boolean => parseThreadRoute(path) !== undefined;

/** Returns the path of a project's threads, or of the user's personal threads. */
export const threadsHome = (projectId?: string): string =>
  projectId ? appRoutes.projectThreads(projectId) : appRoutes.chat;

/** Returns undefined until the service has created the thread. */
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

/**
 * Returns the path of a thread whose first question hasn't reached the service. The key is valid only until the page is
 * reloaded.
 */
export const unsentThreadPath = (key: string, projectId?: string): string =>
  `${threadsHome(projectId)}?unsent=${key}`;

export const unsentThreadIn = (query: string): string | null =>
  new URLSearchParams(query).get('unsent');

/** Converts an old link, which has the thread and a message in its query. */
export function legacyThreadLink(query: string): string | undefined {
  const parameters = new URLSearchParams(query);
  const session = parameters.get('session')?.trim();
  return session ? appRoutes.chatThread(session, parameters.get('message') ?? '') : undefined;
}
