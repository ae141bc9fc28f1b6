/*
 * Registers the pages for the list of projects, a single project and an invitation. Each component
 * is imported only when its page is needed.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * The paths come from the same appRoutes functions that build links, called with parameter names
 * instead of values, so both stay in step.
 */
export const projectPages: Page[] = [
  {
    path: appRoutes.projects,
    title: 'projects.title',
    component: lazyPage('projects', () => import('./list/ProjectsPage.tsx')),
    frame: 'app',
    parent: appRoutes.chat,
    keywords: ['team', 'files'],
  },
  {
    path: appRoutes.project(':projectId', ':tab?'),
    title: 'projects.title',
    component: lazyPage('project-detail', () => import('./ProjectDetailPage.tsx')),
    frame: 'app',
    parent: appRoutes.projects,
    without: ['assistant'],
  },
  {
    path: appRoutes.projectInvitation(':token?'),
    title: 'projects.join.title',
    component: lazyPage(
      'project-invitation',
      () => import('./invitation/ProjectInvitationPage.tsx'),
    ),
    frame: 'app',
    parent: appRoutes.projects,
  },
];
