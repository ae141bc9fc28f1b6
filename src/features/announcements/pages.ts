import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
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
