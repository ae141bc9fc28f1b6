/*
 * Works out where the user is, as a URL and, for known pages, a translated name. The browser's
 * location is read at the time of the call, and its path is turned into a text key first, so that
 * only the last step depends on the language.
 */
import { appRoutes, isWithin } from '#routing/paths.ts';
import type { TextKey } from '#texts/keys.ts';
import { t } from '#texts/texts.ts';

/**
 * Matches exactly one segment: "/moments/12" fits, "/moments/12/edit" doesn't.
 */
const momentPath = /^\/moments\/[^/]+$/;

/** What the page at a path is called, for those of which the assistant can make sense. */
export function assistantViewLabel(path: string): TextKey | undefined {
  if (path === appRoutes.record) return 'nav.record';
  if (path === appRoutes.timeline) return 'nav.timeline';
  // Must stay above the wider checks for the chat and the settings, or a path that also lies
  // within one of those would get its name.
  if (isWithin(path, appRoutes.assistantSettings)) return undefined;
  if (isWithin(path, appRoutes.chat)) return 'nav.chat';
  if (path === appRoutes.profile) return 'nav.profile';
  if (momentPath.test(path)) return 'assistant.views.momentDetail';
  if (path === appRoutes.suggestions) return 'assistant.views.suggestions';
  if (isWithin(path, appRoutes.settings)) return 'assistant.views.settings';
  if (path === appRoutes.schedules) return 'assistant.views.schedules';
  if (path === appRoutes.enterpriseKnowledge) return 'assistant.views.enterpriseKnowledge';
  if (isWithin(path, appRoutes.conferences)) return 'assistant.views.conferences';
  return undefined;
}

/** Where the user is when a turn goes out. */
export function chatPageContext(): { url: string; view?: string } {
  const { pathname, search } = window.location;
  const key = assistantViewLabel(pathname);
  // Both values are cut to a maximum length. A name that is blank after trimming becomes
  // undefined.
  return {
    url: `${pathname}${search}`.slice(0, 2048),
    view: key && (t(key).trim().slice(0, 128) || undefined),
  };
}
