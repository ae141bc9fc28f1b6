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
  /** The running request. Its response is ignored if the user answers a question first. */
  let loading: { done?: Promise<ProfileOnboarding | undefined> } | undefined;

  const take = (onboarding: ProfileOnboarding) =>
    set((state) => (isOlder(onboarding, state.onboarding) ? {} : { onboarding }));

  async function read(mine: object): Promise<ProfileOnboarding | undefined> {
    set({ onboardingLoading: true, onboardingError: undefined });
    try {
      const onboarding = await retry(personaApi.getProfileOnboarding, retryDelayAfter, signal);
      if (loading !== mine) return undefined;
      take(onboarding);
      return onboarding;
    } catch (onboardingError) {
      if (loading === mine) set({ onboardingError });
      return undefined;
    } finally {
      if (loading === mine) {
        loading = undefined;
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
    loadOnboarding(): Promise<ProfileOnboarding | undefined> {
      if (loading?.done) return loading.done;
      const mine: typeof loading = {};
      loading = mine;
      mine.done = read(mine);
      return mine.done;
    },

    /** Throws if the answer can't be sent. */
    async submitOnboardingAnswer(answer: ProfileOnboardingAnswer): Promise<ProfileOnboarding> {
      set({ onboardingLoading: true, onboardingError: undefined });
      try {
        const onboarding = await send(answer);
        loading = undefined;
        take(onboarding);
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
      loading = undefined;
      set({ onboarding: changed, onboardingLoading: false, onboardingError: undefined });
      return true;
    },
  };
}
