import { isRecord } from '#base/isRecord.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { DeclaredProfile } from '#features/account/user/user.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { profileValues } from './profileValues.ts';
import { screenOf } from './screens.ts';
import { takeOptions, type WizardStore } from './wizardStore.ts';

/** Stores all answers on this device, so that answers that weren't sent yet survive a reload. */
const enteredAnswers = (userId: number) =>
  userRecord(
    'onboardingAnswers',
    (stored) => (isRecord(stored) ? (stored as unknown as DeclaredProfile) : undefined),
    { userId },
  );

/** Loads the user's progress from the service. The first response decides which screen is shown. */
export async function loadWizard(store: WizardStore): Promise<void> {
  const language = currentLanguage();
  const record = await useAuthStore.getState().loadOnboarding();
  // The language has changed during the request, so a newer request is loading the texts.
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
