import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import type { pageFiles } from './pageFiles.ts';

const demoPage = (name: keyof typeof pageFiles) =>
  lazyPage(name, async () => (await import('./pageFiles.ts')).pageFiles[name]());

/** Pages that show components and designs with sample data. */
export const demoPages: Page[] = [
  {
    path: appRoutes.style,
    title: 'ui2.style.title',
    component: demoPage('ui2-style'),
  },
  {
    path: appRoutes.componentsDemo,
    component: demoPage('components-demo'),
  },
  {
    path: appRoutes.summaryCardsDemo,
    component: demoPage('summary-cards-demo'),
  },
  {
    path: appRoutes.onboardingDemo,
    component: demoPage('onboarding-demo'),
  },
  {
    path: appRoutes.personaDemo,
    component: demoPage('persona-demo'),
  },
  {
    path: appRoutes.growthDemo,
    title: 'userMenu.growth',
    component: demoPage('growth-demo'),
  },
  {
    path: appRoutes.natureGrowthDemo,
    title: 'userMenu.growth',
    component: demoPage('growth-nature-demo'),
  },
  {
    path: appRoutes.shareDemo,
    title: 'share.sharedMoment',
    component: demoPage('share-demo'),
  },
];
