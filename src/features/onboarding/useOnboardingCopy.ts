import { textGroup, useTranslation } from '#texts/texts.ts';

type OnboardingCopy = (typeof import('#locales/zh/onboard.json'))['copy'];

/** The texts of the onboarding in the current language. The component follows its changes. */
export function useOnboardingCopy(): OnboardingCopy {
  useTranslation();
  return textGroup('onboard.copy') as unknown as OnboardingCopy;
}
