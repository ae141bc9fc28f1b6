import { createStore, type StoreApi } from 'zustand';
import {
  noRecorderProgress,
  type VoiceprintRecorderProgress,
} from '#features/speakers/voiceprints/recorderProgress.ts';
import { type DeclaredProfile, emptyProfile } from '#features/account/user/user.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { type OnboardingScreen, onboardingScreens } from './screens.ts';

export interface WizardState {
  screen: OnboardingScreen;
  /** What the user has entered so far, sent or not. */
  values: DeclaredProfile;
  /** The service has said where the user stands. */
  loaded: boolean;
  /** Nothing was left to answer when the page opened. */
  wasComplete: boolean;
  interestOptions: UserOnboardingRecord['interest_options'];
  workOptions?: NonNullable<UserOnboardingRecord['work_options']> & { language: LanguageCode };
  /** How often the user wanted to go on without an answer that is needed. */
  rejections: number;
  saving: boolean;
  error?: TextKey;
  voice: VoiceprintRecorderProgress;
}

export type WizardStore = StoreApi<WizardState>;

/** What happens on one showing of the page. */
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

/** Nothing leads away from a screen whose content is still on its way to the service. */
export const isLocked = ({ saving, voice }: WizardState): boolean =>
  saving || voice.busy || voice.phase === 'recording';

export const showScreen = (store: WizardStore, screen: OnboardingScreen): void =>
  store.setState({ screen, error: undefined, rejections: 0, voice: noRecorderProgress });

/** Takes what the recorder tells. It may still tell something when the user has just left its screen. */
export function noteVoice(store: WizardStore, voice: VoiceprintRecorderProgress): void {
  if (store.getState().screen === 'voice') store.setState({ voice });
}

export function goBack(store: WizardStore): void {
  const { screen } = store.getState();
  showScreen(store, onboardingScreens[onboardingScreens.indexOf(screen) - 1]!);
}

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

/** Takes what the user enters, with which every complaint about it is settled. */
export const changeValues = (store: WizardStore, change: Partial<DeclaredProfile>): void =>
  store.setState(({ values }) => ({
    values: { ...values, ...change },
    rejections: 0,
    error: undefined,
  }));
