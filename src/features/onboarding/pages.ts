/*
 * Registers the onboarding page for signed-in users; a dynamic import loads its component
 * separately from this list.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const onboardingPages: Page[] = [
  {
    path: appRoutes.onboarding,
    title: 'onboard.copy.stages.welcome',
    signedIn: true,
    component: lazyPage('onboarding', () => import('./OnboardingNamePrompt.tsx')),
  },
];
