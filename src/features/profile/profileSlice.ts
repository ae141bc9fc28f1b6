import { abortableDelay } from '#base/abortable.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { profileApi } from './api.ts';
import type { Profile } from './profile.ts';

export interface ProfileState extends Loading {
  profile?: Profile;
}

export const firstProfileState = (): ProfileState => ({
  profile: undefined,
  loading: false,
  error: undefined,
});

/** In milliseconds. The service takes its time to learn from what was said. */
const waitsForNews = [2000, 4000, 8000, 16_000, ...Array.from({ length: 18 }, () => 30_000)];

/** The profile of the profile store, and what can be done with it. */
export function createProfileSlice(
  set: (change: Partial<ProfileState>) => void,
  get: () => ProfileState,
  signal: AbortSignal,
) {
  const load = singleFlight(() =>
    loadInto(set, async () => ({
      profile: await retry(profileApi.getProfile, retryDelayAfter, signal),
    })),
  );
  /** The newest wait for news; it ends those before it. */
  let newest = {};

  return {
    loadProfile: (force = false): Promise<void> =>
      get().profile && !force ? Promise.resolve() : load(),

    /** Reads the profile again until it is no longer the one with this etag. */
    async awaitNewProfile(etag?: string): Promise<void> {
      const mine = {};
      newest = mine;
      const isWanted = () =>
        !signal.aborted && newest === mine && etag && get().profile?.profile_etag === etag;
      for (const wait of waitsForNews) {
        if (!isWanted()) return;
        await abortableDelay(wait, signal).catch(() => {});
        if (!isWanted()) return;
        const profile = await profileApi.getProfile().catch(() => undefined);
        if (profile && profile.profile_etag !== etag && isWanted()) set({ profile });
      }
    },
  };
}
