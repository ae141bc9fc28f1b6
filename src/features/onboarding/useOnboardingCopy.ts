import { textGroup, useTranslation } from '#i18n/texts.ts';

/** The texts of the onboarding in the current language. The component follows its changes. */
export function useOnboardingCopy() {
  useTranslation();
  return textGroup('onboard.copy');
}
