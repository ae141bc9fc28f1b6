import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const projectPages: Page[] = [
  {
    path: appRoutes.projects,
    title: 'projects.title',
    unbuilt: true,
    component: lazyPage('projects', () => import('./pages/ProjectsPage.tsx')),
    frame: 'app',
    parent: appRoutes.chat,
    keywords: [],
  },
  {
    path: appRoutes.project(':projectId', ':tab?'),
    title: 'projects.title',
    unbuilt: true,
    component: lazyPage('project-detail', () => import('./pages/ProjectDetailPage.tsx')),
    frame: 'app',
    parent: appRoutes.projects,
    without: ['assistant'],
  },
  {
    path: appRoutes.projectInvitation(':token'),
    title: 'projects.join.title',
    unbuilt: true,
    component: lazyPage('project-invitation', () => import('./pages/ProjectInvitationPage.tsx')),
    frame: 'app',
    parent: appRoutes.projects,
  },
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
