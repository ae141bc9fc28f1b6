/*
 * Lists the record page for the routing, and loads its component through a dynamic import.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const homePages: Page[] = [
  {
    path: appRoutes.record,
    title: 'nav.record',
    component: lazyPage('record', () => import('./RecordPage.tsx')),
    frame: 'app',
    without: ['header'],
    keywords: ['home'],
  },
];
