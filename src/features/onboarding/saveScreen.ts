import { normalizeName } from '#base/normalizeName.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isDisplayNameTooLong } from '#features/account/user/displayName.ts';
import type { DeclaredProfile } from '#features/account/user/user.ts';
import { currentLanguage } from '#i18n/languages.ts';
import type {
  OnboardingAnswer,
  UserOnboardingRecord,
} from '#features/account/user/userOnboarding.ts';
import { profileValues } from './profileValues.ts';
import { type OnboardingScreen, screenAfter, stepsBeyond } from './screens.ts';
import {
  isLocked,
  showScreen,
  takeOptions,
  type WizardState,
  type WizardStore,
} from './wizardStore.ts';

/** The screens that ask for something. */
type AskingScreen = Exclude<OnboardingScreen, 'voice' | 'summary' | 'complete'>;

interface ScreenAnswer {
  answer: OnboardingAnswer;
  /** What the answer changes in the profile, for a step that was answered before. */
  change: Partial<DeclaredProfile>;
}

/** What a screen tells the service. */
function answerOf(screen: AskingScreen, values: DeclaredProfile): ScreenAnswer {
  switch (screen) {
    case 'welcome': {
      const change = { display_name: values.display_name.trim() };
      return { change, answer: { step: 'basic_profile', ...change } };
    }
    case 'work': {
      const change = { occupation: values.occupation.trim(), industry: values.industry.trim() };
      return { change, answer: { step: 'work_context', ...change } };
    }
    case 'interests': {
      const { interests, interest_topics } = values;
      const change = { interests, interest_topics };
      return { change, answer: { step: 'interests', interests, topics: interest_topics } };
    }
    case 'about': {
      const text = values.personal_context.trim();
      return { change: { personal_context: text }, answer: { step: 'personal_context', text } };
    }
  }
}

/** What the page shows instead of going on, when an answer is missing or wrong. */
function objectionTo({
  screen,
  values,
  rejections,
}: WizardState): Partial<WizardState> | undefined {
  const rejected = { rejections: rejections + 1 };
  switch (screen) {
    case 'welcome':
      if (isDisplayNameTooLong(values.display_name)) return { error: 'common.userNameTooLong' };
      return normalizeName(values.display_name) ? undefined : { error: 'onboard.required' };
    case 'work':
      return values.occupation.trim() && values.industry.trim() ? undefined : rejected;
    case 'interests':
      return values.interest_topics.length > 0 ? undefined : rejected;
    default:
      return undefined;
  }
}

async function submit(answer: OnboardingAnswer): Promise<UserOnboardingRecord> {
  const record = await useAuthStore.getState().submitOnboarding(answer);
  if (stepsBeyond(answer.step, record) > 0) return record;
  throw new Error('The service took the answer and stayed on its step');
}

/** Answers the step that the service is on. One that was answered before changes the profile instead. */
async function sendAnswer(
  store: WizardStore,
  screen: AskingScreen,
  entered: DeclaredProfile,
  skipping: boolean,
): Promise<void> {
  const { loadOnboarding, updateMe } = useAuthStore.getState();
  const valuesNow = (typed?: DeclaredProfile) => profileValues(useAuthStore.getState().user, typed);
  const { answer, change } = answerOf(screen, entered);
  const language = currentLanguage();
  const before = await loadOnboarding();
  if (!before) throw new Error('The onboarding could not be loaded');
  const lead = stepsBeyond(answer.step, before);
  // Who skips a screen for the second time leaves there what was saved at the first.
  if (lead > 0 && !skipping) await updateMe({ declared_profile: { ...valuesNow(), ...change } });
  const after = lead === 0 ? await submit(answer) : before;
  takeOptions(store, after, language);
  store.setState({ values: valuesNow({ ...entered, ...change }) });
  showScreen(store, screenAfter(answer.step, before, after));
}

/** Sends what the screen asked for and shows the next one. A user who skips leaves it unanswered. */
export async function saveScreen(store: WizardStore, { skipping = false } = {}): Promise<void> {
  const state = store.getState();
  const { screen } = state;
  if (isLocked(state) || screen === 'complete') return;
  if (screen === 'voice') return showScreen(store, 'summary');
  if (screen === 'summary') {
    useRecorderStore.getState().setSummaryDetailLevel('standard');
    return showScreen(store, 'work');
  }
  const objection = objectionTo(state);
  if (objection) return store.setState(objection);
  store.setState({ saving: true, error: undefined });
  try {
    const entered = skipping ? { ...state.values, personal_context: '' } : state.values;
    await sendAnswer(store, screen, entered, skipping);
  } finally {
    store.setState({ saving: false });
  }
}
