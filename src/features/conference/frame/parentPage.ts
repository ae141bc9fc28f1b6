import { appRoutes } from '#routing/paths.ts';

/** Whether the page is below the page of a conference or the organizer's list, and so needs a back button. */
export const isSubPage = (path: string): boolean => path.split('/').filter(Boolean).length > 2;

/**
 * Returns the page above a conference page. The back button leads there if the user has come from outside the
 * application.
 */
export function parentPage(path: string): string {
  const [, slug = '', ...below] = path.split('/').filter(Boolean);
  if (slug === 'manage') return appRoutes.conferenceOrganizer;
  if (!below.includes('manage')) return appRoutes.conference(slug);
  return below.length > 1 ? appRoutes.conferenceManage(slug) : appRoutes.conferenceOrganizer;
}
