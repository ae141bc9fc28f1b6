/*
 * Registers the feedback page for signed-in users. Its code is loaded by a dynamic import.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const feedbackPages: Page[] = [
  {
    path: appRoutes.feedback,
    title: 'feedback.title',
    component: lazyPage('feedback', () => import('./FeedbackPage.tsx')),
    signedIn: true,
    keywords: ['feedback', 'contact', 'support'],
  },
];
