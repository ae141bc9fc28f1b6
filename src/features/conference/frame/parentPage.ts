import { appRoutes } from '#routing/paths.ts';

/** Whether a conference page stands below another one, and so needs a way back. */
export const isSubPage = (path: string): boolean => path.split('/').filter(Boolean).length > 2;

/** The page above a conference page, for whoever came straight to it. */
export function parentPage(path: string): string {
  const [, slug = '', ...below] = path.split('/').filter(Boolean);
  if (slug === 'manage') return appRoutes.conferenceOrganizer;
  if (!below.includes('manage')) return appRoutes.conference(slug);
  return below.length > 1 ? appRoutes.conferenceManage(slug) : appRoutes.conferenceOrganizer;
}
