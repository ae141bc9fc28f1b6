/*
 * Describes the announcements page for the router, with a lazily imported component and the
 * profile page as its parent.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const announcementPages: Page[] = [
  {
    path: appRoutes.announcements,
    title: 'announcements.title',
    component: lazyPage('announcements', () => import('./AnnouncementsPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
  },
];
