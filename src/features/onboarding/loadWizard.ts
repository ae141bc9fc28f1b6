import { useAuthStore } from '#features/account/session/authStore.ts';
import { currentLanguage } from '#texts/languages.ts';
import { enteredAnswers } from './enteredAnswers.ts';
import { profileValues } from './profileValues.ts';
import { screenOf } from './screens.ts';
import { takeOptions, type WizardStore } from './wizardStore.ts';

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
