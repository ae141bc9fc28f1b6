import { useAuthStore } from '#transport/session/authStore.ts';
import { currentLanguage } from '#ui/i18n/languages.ts';
import type { LanguageCode } from '#ui/i18n/supportedLanguages.ts';
import type { UserOnboardingRecord } from '../userOnboarding.ts';
import { profileValues } from './profileValues.ts';
import { screenOf } from './screens.ts';
import type { WizardStore } from './wizardStore.ts';

/** Keeps the choices that the service offers, in the language in which it was asked. */
export const takeOptions = (
  store: WizardStore,
  { interest_options, work_options }: UserOnboardingRecord,
  language: LanguageCode,
): void =>
  store.setState({
    ...(interest_options.length > 0 && { interestOptions: interest_options }),
    ...(work_options && { workOptions: { ...work_options, language } }),
  });

/** Asks the service where the user stands. The first answer decides which screen is shown. */
export async function loadWizard(store: WizardStore): Promise<void> {
  const language = currentLanguage();
  const record = await useAuthStore.getState().loadOnboarding();
  const { user } = useAuthStore.getState();
  // A change of the language has asked again.
  if (language !== currentLanguage()) return;
  if (!record || !user) return store.setState({ error: 'onboard.loadFailed' });
  takeOptions(store, record, language);
  store.setState({ error: undefined });
  if (store.getState().loaded) return;
  store.setState({
    loaded: true,
    wasComplete: record.status === 'completed',
    screen: screenOf(record),
    values: profileValues(user),
  });
}
