/*
 * Lists the timeline and the moment page for the router, with the code of each loaded on demand.
 * The moment page names the timeline as its parent.
 */
import { voiceprintReviewApi } from '#features/speakers/review/api.ts';
import { momentReadingApi } from '#models/moments/readingApi.ts';
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const momentPages: Page[] = [
  {
    path: appRoutes.timeline,
    title: 'nav.timeline',
    component: lazyPage('timeline', () => import('./timeline/TimelinePage.tsx')),
    frame: 'app',
    without: ['header'],
    keywords: ['history', 'meetings'],
  },
  {
    path: appRoutes.moment(':id'),
    title: 'topbar.detail',
    component: lazyPage('moment-detail', () => {
      // Neither preload is awaited, so both run alongside the import of the page and can't delay
      // it.
      void preloadApi(momentReadingApi);
      void preloadApi(voiceprintReviewApi);
      return import('./detail/MomentRoute.tsx');
    }),
    frame: 'app',
    parent: appRoutes.timeline,
    without: ['tabs'],
  },
];
