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

/** The questions whose answers give the user's persona. An older state never replaces a newer one. */
export function personaActions({ get, set, signal }: ProfileScope) {
  /** The read under way. An answer makes it void. */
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

  /** The questions may have moved on in another window: then they are read again. */
  async function send(answer: ProfileOnboardingAnswer): Promise<ProfileOnboarding> {
    try {
      return await personaApi.submitProfileOnboardingAnswer(answer);
    } catch (failure) {
      if (errorCode(failure) !== 'PROFILE_ONBOARDING_STEP_CONFLICT') throw failure;
      return personaApi.getProfileOnboarding();
    }
  }

  return {
    /** Nothing when it failed, or when something newer came meanwhile. */
    loadOnboarding(): Promise<ProfileOnboarding | undefined> {
      if (loading?.done) return loading.done;
      const mine: typeof loading = {};
      loading = mine;
      mine.done = read(mine);
      return mine.done;
    },

    /** Fails when the answer could not be sent. */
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

    /** Shows the persona of an assessment; false where a newer one is known, or none belongs. */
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
