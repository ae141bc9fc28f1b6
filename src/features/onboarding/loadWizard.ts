import { useAuthStore } from '#features/account/session/authStore.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { DeclaredProfile } from '#features/account/user/user.ts';
import { profileValues } from './profileValues.ts';
import { screenOf } from './screens.ts';
import { takeOptions, type WizardStore } from './wizardStore.ts';

/** What the user has entered, sent or not: it outlasts a reload of the page. */
const enteredAnswers = (userId: number) =>
  userRecord(
    'onboardingAnswers',
    (stored) => (isRecord(stored) ? (stored as unknown as DeclaredProfile) : undefined),
    { userId },
  );

/** Asks the service where the user stands. The first answer decides which screen is shown. */
export async function loadWizard(store: WizardStore): Promise<void> {
  const language = currentLanguage();
  const record = await useAuthStore.getState().loadOnboarding();
  // A change of the language has asked again.
  if (language !== currentLanguage()) return;
  if (!record) return store.setState({ error: 'onboard.loadFailed' });
  takeOptions(store, record, language);
  store.setState({ error: undefined });
  const { user } = useAuthStore.getState();
  if (store.getState().loaded || !user) return;
  const entered = enteredAnswers(user.id);
  store.setState({
    loaded: true,
    wasComplete: record.status === 'completed',
    screen: screenOf(record),
    values: profileValues(user, entered.read()),
  });
  store.subscribe(({ screen: shown, values }) =>
    shown === 'complete' ? entered.remove() : entered.write(values),
  );
}
