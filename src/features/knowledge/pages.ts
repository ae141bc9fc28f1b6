/*
 * Lists the two knowledge pages with their paths, titles and parent pages. Each component wraps a
 * dynamic import in `lazyPage`, so the code of a page is not loaded along with this list.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const knowledgePages: Page[] = [
  {
    path: appRoutes.knowledge,
    title: 'knowledge.title',
    component: lazyPage('knowledge', () => import('./library/KnowledgePage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
    keywords: ['documents', 'files'],
  },
  {
    path: appRoutes.enterpriseKnowledge,
    title: 'enterprise.title',
    component: lazyPage(
      'enterprise-knowledge',
      () => import('./organization/EnterpriseKnowledgePage.tsx'),
    ),
    frame: 'app',
    enterprise: true,
    parent: appRoutes.settings,
  },
];
