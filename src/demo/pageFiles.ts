/** The files of the demo pages. This list is loaded on demand, because most users never open a demo page. */
export const pageFiles = {
  'ui2-style': () => import('./StylePage.tsx'),
  'components-demo': () => import('./ComponentsDemoPage.tsx'),
  'summary-cards-demo': () => import('./SummaryCardsDemoPage.tsx'),
  'onboarding-demo': () => import('./OnboardingDemoPage.tsx'),
  'persona-demo': () => import('./PersonaDemoPage.tsx'),
  'growth-demo': () => import('./GrowthDemoPage.tsx'),
  'growth-nature-demo': () => import('./GrowthNatureDemoPage.tsx'),
  'share-demo': () => import('./ShareDemoPage.tsx'),
};
