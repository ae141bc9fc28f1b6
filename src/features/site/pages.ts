/*
 * Lists the public pages of the site with their routes and title keys, each with a component whose
 * code is imported on demand.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * Created once so that the privacy and terms entries share one component as well as the key
 * 'legal'.
 */
const LegalPage = lazyPage('legal', () => import('./LegalPage.tsx'));

export const sitePages: Page[] = [
  {
    path: appRoutes.info,
    title: 'info.heroTitle',
    component: lazyPage('info', () => import('./InfoPage.tsx')),
  },
  { path: appRoutes.privacy, title: 'legal.privacyTitle', component: LegalPage, key: 'legal' },
  { path: appRoutes.terms, title: 'legal.termsTitle', component: LegalPage, key: 'legal' },
  {
    path: appRoutes.download,
    title: 'download.title',
    component: lazyPage('download', () => import('./DownloadPage.tsx')),
  },
];
