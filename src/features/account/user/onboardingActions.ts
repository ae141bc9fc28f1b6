import { accountApi } from '#features/account/api.ts';
import { currentLocale } from '#i18n/languages.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import type { AuthStoreHandle, AuthState } from '../session/authState.ts';
import type { OnboardingAnswer, UserOnboardingRecord } from './userOnboarding.ts';

/** Updates the stored user as well, so that the user needn't be loaded again. */
const withOnboarding =
  (onboarding: UserOnboardingRecord) =>
  ({ user }: AuthState): Partial<AuthState> => ({
    onboarding,
    error: undefined,
    user: user && {
      ...user,
      declared_profile: onboarding.draft,
      onboarding_status: onboarding.status,
      onboarding_step: onboarding.step,
    },
  });

/**
 * Submits an answer. If the step was already answered, for example in another window, this function returns the current
 * step.
 */
async function submitAnswer(answer: OnboardingAnswer): Promise<UserOnboardingRecord> {
  try {
    return await accountApi.submitUserOnboardingAnswer(answer);
  } catch (failure) {
    if (errorCode(failure) !== 'USER_ONBOARDING_STEP_CONFLICT') throw failure;
    return accountApi.getUserOnboarding();
  }
}

/** Returns the actions for the questions that a new user answers before using the application. */
export function onboardingActions({ set }: AuthStoreHandle) {
  /** The language of the newest request. Responses in another language are outdated. */
  let newestLocale = '';

  const load = sessionFlight(
    async (locale: string): Promise<UserOnboardingRecord | null> => {
      const isSameSession = sessionGuard();
      const isNewest = () => isSameSession() && locale === newestLocale;
      set({ onboardingLoading: true });
      try {
        const onboarding = await accountApi.getUserOnboarding();
        if (!isNewest()) return null;
        set(withOnboarding(onboarding));
        return onboarding;
      } catch (failure) {
        if (isNewest()) set({ error: failure });
        return null;
      } finally {
        if (isNewest()) set({ onboardingLoading: false });
      }
    },
    (locale) => locale,
  );

  return {
    /** Returns null if loading fails or if the user changes the language during the request. */
    loadOnboarding(): Promise<UserOnboardingRecord | null> {
      newestLocale = currentLocale();
      return load(newestLocale);
    },

    async submitOnboarding(answer: OnboardingAnswer): Promise<UserOnboardingRecord> {
      const isSameSession = sessionGuard();
      set({ onboardingLoading: true });
      try {
        const onboarding = await submitAnswer(answer);
        if (isSameSession()) set(withOnboarding(onboarding));
        return onboarding;
      } finally {
        if (isSameSession()) set({ onboardingLoading: false });
      }
    },
  };
}
