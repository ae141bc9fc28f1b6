/*
 * Declares the growth page and the invitation page below it as route entries, each with a
 * component that is imported on demand, so that neither page's code loads with this list.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const growthPages: Page[] = [
  {
    path: appRoutes.growth,
    title: 'ui2.exploration.title',
    component: lazyPage('growth', () => import('./GrowthPage.tsx')),
    frame: 'app',
    parent: appRoutes.home,
    without: ['assistant'],
    keywords: ['growth', 'rewards', 'points'],
  },
  {
    path: appRoutes.growthInvite,
    title: 'invitation.title',
    component: lazyPage('invitation', () => import('./invitation/InvitationPage.tsx')),
    frame: 'app',
    parent: appRoutes.growth,
    without: ['header', 'tabs', 'assistant'],
    keywords: ['friends', 'rewards'],
  },
];
