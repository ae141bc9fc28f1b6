/*
 * Lists page entries that pair a route path with a title key and a component. Each component sits
 * behind a dynamic import inside a callback, so importing this list does not load the page modules
 * themselves.
 */
import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * The callback entry sets `signedIn` and has neither a frame nor a parent, unlike the two library
 * pages.
 */
export const knowledgePages: Page[] = [
  {
    path: '/connectors/:provider/callback',
    title: 'assistant.settings.title',
    component: lazyPage(
      'connector-callback',
      () => import('./connectors/ConnectorCallbackPage.tsx'),
    ),
    signedIn: true,
  },
  {
    path: appRoutes.knowledge,
    title: 'knowledge.title',
    component: lazyPage('knowledge', () => import('./knowledge/library/KnowledgePage.tsx')),
    frame: 'app',
    parent: appRoutes.profile,
    keywords: ['documents'],
  },
  {
    path: appRoutes.enterpriseKnowledge,
    title: 'enterprise.title',
    component: lazyPage(
      'enterprise-knowledge',
      () => import('./knowledge/organization/EnterpriseKnowledgePage.tsx'),
    ),
    frame: 'app',
    enterprise: true,
    parent: appRoutes.settings,
  },
];
