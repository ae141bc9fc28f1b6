import { retry } from '#base/retry.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { personaApi } from '../api.ts';
import type { ProfileOnboardingAnswer } from '../persona/calls.ts';
import type { PersonalityAssessment } from '../persona/personalityAssessment.ts';
import type { ProfileOnboarding } from '../persona/personaOnboarding.ts';
import type { ProfileScope } from './state.ts';

const isOlder = (one: ProfileOnboarding, other?: ProfileOnboarding): boolean =>
  other?.revision !== undefined && BigInt(one.revision ?? -1) < BigInt(other.revision);

/**
 * Creates the actions for the questionnaire that determines the user's persona. An older state never replaces a newer
 * one.
 */
export function personaActions({ get, set, signal }: ProfileScope) {
  type Load = Promise<ProfileOnboarding | undefined>;
  /** The running load. To ignore its response after a change by the user, set this variable to `undefined`. */
  let latestLoad: Load | undefined;

  const storeUnlessOlder = (onboarding: ProfileOnboarding) =>
    set((state) => (isOlder(onboarding, state.onboarding) ? {} : { onboarding }));

  async function load(isLatest: () => boolean): Load {
    set({ onboardingLoading: true, onboardingError: undefined });
    try {
      const onboarding = await retry(personaApi.getProfileOnboarding, retryDelayAfter, signal);
      if (!isLatest()) return undefined;
      storeUnlessOlder(onboarding);
      return onboarding;
    } catch (onboardingError) {
      if (isLatest()) set({ onboardingError });
      return undefined;
    } finally {
      if (isLatest()) {
        latestLoad = undefined;
        set({ onboardingLoading: false });
      }
    }
  }

  /** Sends an answer. If another window has already answered this step, the current state is loaded instead. */
  async function send(answer: ProfileOnboardingAnswer): Promise<ProfileOnboarding> {
    try {
      return await personaApi.submitProfileOnboardingAnswer(answer);
    } catch (failure) {
      if (errorCode(failure) !== 'PROFILE_ONBOARDING_STEP_CONFLICT') throw failure;
      return personaApi.getProfileOnboarding();
    }
  }

  return {
    /** Returns undefined if the request fails or its response is outdated. */
    loadOnboarding(): Load {
      if (latestLoad) return latestLoad;
      const thisLoad: Load = load(() => latestLoad === thisLoad);
      latestLoad = thisLoad;
      return thisLoad;
    },

    /** Throws if the answer can't be sent. */
    async submitOnboardingAnswer(answer: ProfileOnboardingAnswer): Promise<ProfileOnboarding> {
      set({ onboardingLoading: true, onboardingError: undefined });
      try {
        const onboarding = await send(answer);
        latestLoad = undefined;
        storeUnlessOlder(onboarding);
        return onboarding;
      } finally {
        set({ onboardingLoading: false });
      }
    },

    /**
     * Stores the persona of an assessment. Returns false if the persona wasn't stored, for example because a newer one
     * is known.
     */
    applyPersonalitySnapshot({
      personality,
      revision,
      updated_at,
    }: PersonalityAssessment): boolean {
      const { onboarding } = get();
      if (onboarding?.status !== 'completed') return false;
      const changed = { ...onboarding, personality, revision, updated_at };
      if (isOlder(changed, onboarding)) return false;
      latestLoad = undefined;
      set({ onboarding: changed, onboardingLoading: false, onboardingError: undefined });
      return true;
    },
  };
}
