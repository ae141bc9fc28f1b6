/*
 * Registers the profile page with its route, title and keywords, and imports its code through a
 * lazy loader.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const profilePages: Page[] = [
  {
    path: appRoutes.profile,
    title: 'nav.profile',
    component: lazyPage('profile', () => import('./page/ProfilePage.tsx')),
    frame: 'app',
    without: ['header'],
    keywords: ['me', 'people'],
  },
];
