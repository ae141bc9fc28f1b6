import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const personalPages: Page[] = [
  {
    path: appRoutes.suggestions,
    title: 'topbar.notifications',
    component: lazyPage('suggestions', () => import('./suggestions/SuggestionsPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
  },
  {
    path: appRoutes.announcements,
    title: 'announcements.title',
    component: lazyPage('announcements', () => import('./announcements/AnnouncementsPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
  },
  {
    path: appRoutes.schedules,
    title: 'schedule.title',
    component: lazyPage('schedules', () => import('./schedules/page/SchedulesPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
    without: ['assistant'],
    keywords: ['calendar', 'reminders'],
  },
];
