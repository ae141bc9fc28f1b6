/*
 * Declares the route of the suggestions page, which is loaded through a dynamic import and has the
 * profile as its parent.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const personalPages: Page[] = [
  {
    path: appRoutes.suggestions,
    title: 'suggestions.title',
    component: lazyPage('suggestions', () => import('./suggestions/SuggestionsPage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
  },
];
