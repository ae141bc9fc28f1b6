import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/** The pages for guests who have received a link. */
export const sharePages: Page[] = [
  {
    path: appRoutes.share(':token'),
    title: 'share.sharedMoment',
    component: lazyPage('share', () => import('./SharePage.tsx')),
  },
  {
    path: appRoutes.shareRecent,
    title: 'ui2.miniProgram.recents.title',
    component: lazyPage('share-recent', () => import('./recent/RecentSharesPage.tsx')),
  },
];
