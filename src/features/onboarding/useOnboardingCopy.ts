import { textGroup, useTranslation } from '#i18n/texts.ts';

/** Returns the texts of the onboarding. The component renders again when the language changes. */
export function useOnboardingCopy() {
  useTranslation();
  return textGroup('onboard.copy');
}
