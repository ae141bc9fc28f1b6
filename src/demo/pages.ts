import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/** Pages that show components and designs with sample data. */
export const demoPages: Page[] = [
  {
    path: appRoutes.style,
    title: 'ui2.style.title',
    component: lazyPage('ui2-style', () => import('./StylePage.tsx')),
  },
  {
    path: appRoutes.componentsDemo,
    component: lazyPage('components-demo', () => import('./ComponentsDemoPage.tsx')),
  },
  {
    path: appRoutes.summaryCardsDemo,
    component: lazyPage('summary-cards-demo', () => import('./SummaryCardsDemoPage.tsx')),
  },
  {
    path: appRoutes.onboardingDemo,
    component: lazyPage('onboarding-demo', () => import('./OnboardingDemoPage.tsx')),
  },
  {
    path: appRoutes.personaDemo,
    component: lazyPage('persona-demo', () => import('./PersonaDemoPage.tsx')),
  },
  {
    path: appRoutes.growthDemo,
    title: 'userMenu.growth',
    component: lazyPage('growth-demo', () => import('./GrowthDemoPage.tsx')),
  },
  {
    path: appRoutes.natureGrowthDemo,
    title: 'userMenu.growth',
    component: lazyPage('growth-nature-demo', () => import('./GrowthNatureDemoPage.tsx')),
  },
  {
    path: appRoutes.shareDemo,
    title: 'share.sharedMoment',
    component: lazyPage('share-demo', () => import('./ShareDemoPage.tsx')),
  },
];
