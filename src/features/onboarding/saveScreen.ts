/*
 * Decides what happens when the user leaves a screen. Voice and summary send nothing to the
 * onboarding service and lead to a fixed next screen. The others are checked, then sent, and the
 * service's progress decides which screen follows. Missing input ends up in the store, while a
 * failed request is thrown to the caller.
 */
import { normalizeName } from '#base/normalizeName.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isDisplayNameTooLong } from '#features/account/user/displayName.ts';
import type { DeclaredProfile } from '#features/account/user/user.ts';
import type {
  OnboardingAnswer,
  UserOnboardingRecord,
} from '#features/account/user/userOnboarding.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { profileValues } from './profileValues.ts';
import { type OnboardingScreen, screenAfter, stepsBeyond } from './screens.ts';
import {
  isLocked,
  showScreen,
  takeOptions,
  type WizardState,
  type WizardStore,
} from './wizardStore.ts';

/** The screens whose answers are sent to the service. */
type AskingScreen = Exclude<OnboardingScreen, 'voice' | 'summary' | 'complete'>;

interface ScreenAnswer {
  /**
   * The answer in the service's own terms, where `interest_topics` is called `topics` and
   * `personal_context` is called `text`.
   */
  answer: OnboardingAnswer;
  /** The answer as a change of the profile. Used if the step was already answered. */
  change: Partial<DeclaredProfile>;
}

/**
 * Builds both forms from the same trimmed values, so they agree: ' Nia ' becomes 'Nia' in the
 * answer and in the change.
 */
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

/** Returns the error to show if an answer is missing or invalid, or undefined if the user can continue. */
function findError({ screen, values, rejections }: WizardState): Partial<WizardState> | undefined {
  // Goes up with each failed attempt, so the fields can react again to the same mistake.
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
  // Without this check, a service that stays at the same step would pass for a successful save.
  if (stepsBeyond(answer.step, record) > 0) return record;
  throw new Error("The service accepted the answer, but didn't advance to the next step");
}

/**
 * Submits the answer if the service waits for this step. If the step was already answered, changes the profile instead.
 */
async function sendAnswer(
  store: WizardStore,
  screen: AskingScreen,
  entered: DeclaredProfile,
  skipping: boolean,
): Promise<void> {
  const { loadOnboarding, updateMe } = useAuthStore.getState();
  // Reads the user at each call, because a request in between can change the profile. Without
  // `typed` it returns only saved answers, which keeps unsent text of other screens out of the
  // update.
  const valuesNow = (typed?: DeclaredProfile) => profileValues(useAuthStore.getState().user, typed);
  const { answer, change } = answerOf(screen, entered);
  const language = currentLanguage();
  const before = await loadOnboarding();
  if (!before) throw new Error('The onboarding could not be loaded');
  // Above 0 the step was answered before, so the profile is changed. At 0 the service waits for
  // this answer. Below 0 nothing is sent, and the user is taken to the step that the service waits
  // for.
  const lead = stepsBeyond(answer.step, before);
  // Skipping a screen doesn't change an answer that was saved earlier.
  if (lead > 0 && !skipping) await updateMe({ declared_profile: { ...valuesNow(), ...change } });
  const after = lead === 0 ? await submit(answer) : before;
  takeOptions(store, after, language);
  // Keeps what was entered on other screens and takes the trimmed answer of this one. An emptied
  // answer falls back to the saved one, since `profileValues` ignores empty entries.
  store.setState({ values: valuesNow({ ...entered, ...change }) });
  showScreen(store, screenAfter(answer.step, before, after));
}

/** Saves the answers of the current screen, and shows the next screen. */
export async function saveScreen(store: WizardStore, { skipping = false } = {}): Promise<void> {
  const state = store.getState();
  const { screen } = state;
  // Runs before anything is awaited, so a second press during a save ends here.
  if (isLocked(state) || screen === 'complete') return;
  if (screen === 'voice') return showScreen(store, 'summary');
  if (screen === 'summary') {
    useRecorderStore.getState().setSummaryDetailLevel('standard');
    return showScreen(store, 'work');
  }
  const error = findError(state);
  if (error) return store.setState(error);
  store.setState({ saving: true, error: undefined });
  try {
    // Empties only this text, as 'about' is the one screen with a skip button that sends an
    // answer.
    const entered = skipping ? { ...state.values, personal_context: '' } : state.values;
    await sendAnswer(store, screen, entered, skipping);
  } finally {
    // Also runs after a failure, or the screen would stay locked and the user couldn't try again.
    store.setState({ saving: false });
  }
}
