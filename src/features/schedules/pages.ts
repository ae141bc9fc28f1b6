/*
 * Declares the route of the appointments page. The page sits behind a dynamic import, so its code
 * is loaded separately from this list.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const schedulePages: Page[] = [
  {
    path: appRoutes.schedules,
    title: 'schedule.title',
    component: lazyPage('schedules', () => import('./page/SchedulesPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
    without: ['assistant'],
    keywords: ['calendar', 'reminders', 'appointments'],
  },
];
