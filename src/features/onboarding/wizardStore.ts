import { createStore, type StoreApi } from 'zustand';
import { type DeclaredProfile, emptyProfile } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import {
  noRecorderProgress,
  type VoiceprintRecorderProgress,
} from '#features/speakers/voiceprints/recorderProgress.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { type OnboardingScreen, onboardingScreens } from './screens.ts';

export interface WizardState {
  screen: OnboardingScreen;
  /** The user's answers, including those that weren't sent yet. */
  values: DeclaredProfile;
  /** Whether the user's progress has been loaded from the service. */
  loaded: boolean;
  /** Whether the onboarding was already complete when the page opened. */
  wasComplete: boolean;
  interestOptions: UserOnboardingRecord['interest_options'];
  workOptions?: NonNullable<UserOnboardingRecord['work_options']> & { language: LanguageCode };
  /** How many times the user tried to continue without a required answer. */
  rejections: number;
  saving: boolean;
  error?: TextKey;
  voice: VoiceprintRecorderProgress;
}

export type WizardStore = StoreApi<WizardState>;

/** Creates the state of one visit to the onboarding. */
export const createWizardStore = (): WizardStore =>
  createStore<WizardState>()(() => ({
    screen: 'welcome',
    values: emptyProfile(),
    loaded: false,
    wasComplete: false,
    interestOptions: [],
    rejections: 0,
    saving: false,
    voice: noRecorderProgress,
  }));

/** Whether the user must stay on the screen, because something is being recorded or saved. */
export const isLocked = ({ saving, voice }: WizardState): boolean =>
  saving || voice.busy || voice.phase === 'recording';

export const showScreen = (store: WizardStore, screen: OnboardingScreen): void =>
  store.setState({ screen, error: undefined, rejections: 0, voice: noRecorderProgress });

/** Stores the progress of the voiceprint recorder. Ignores reports that arrive after the user has left the screen. */
export function noteVoice(store: WizardStore, voice: VoiceprintRecorderProgress): void {
  if (store.getState().screen === 'voice') store.setState({ voice });
}

export function goBack(store: WizardStore): void {
  const { screen } = store.getState();
  showScreen(store, onboardingScreens[onboardingScreens.indexOf(screen) - 1]!);
}

/** Stores the options that the service offers, with the language of the request. */
export const takeOptions = (
  store: WizardStore,
  { interest_options, work_options }: UserOnboardingRecord,
  language: LanguageCode,
): void =>
  store.setState({
    ...(interest_options.length > 0 && { interestOptions: interest_options }),
    ...(work_options && { workOptions: { ...work_options, language } }),
  });

/** Stores the user's input, and removes the errors about earlier input. */
export const changeValues = (store: WizardStore, change: Partial<DeclaredProfile>): void =>
  store.setState(({ values }) => ({
    values: { ...values, ...change },
    rejections: 0,
    error: undefined,
  }));
