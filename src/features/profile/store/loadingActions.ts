import { abortableDelay } from '#base/abortable.ts';
import { peopleApi } from '#models/people/api.ts';
import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { profileApi } from '../api.ts';
import type { Profile } from '../profile.ts';
import { createListReader } from './listReader.ts';
import type { ProfileLists } from './profileLists.ts';
import type { ProfileScope } from './state.ts';

/** The delays between requests for the profile while the service updates it after a new conversation. */
const newProfileDelaysMs = [2000, 4000, 8000, 16_000, ...Array.from({ length: 18 }, () => 30_000)];

/** Creates the actions that load the profile, and the goals and people that are missing in its response. */
export function loadingActions(
  { get, set, signal }: ProfileScope,
  { goals, people }: ProfileLists,
) {
  const runner = createRetryRunner();
  signal.addEventListener('abort', runner.reset);
  /** The running request. The response of an older request is ignored. */
  let loading: { done?: Promise<void> } | undefined;
  let newestWait = {};

  const goalReader = createListReader({
    list: goals,
    readPage: profileApi.listProfileGoals,
    wanted: Infinity,
    onProgress: (goalsCursor, loadingMoreGoals) => set({ goalsCursor, loadingMoreGoals }),
  });
  const peopleReader = createListReader({
    list: people,
    readPage: peopleApi.listProfileRelations,
    wanted: 0,
    onProgress: (relationsCursor, loadingMoreRelations) =>
      set({ relationsCursor, loadingMoreRelations }),
  });

  const seeWrites = () => ({ goals: goals.writes.see(), people: people.writes.see() });

  /** Stores a profile, and loads the goals and people that are missing in its response. */
  async function applyProfile(profile: Profile, seen: ReturnType<typeof seeWrites>): Promise<void> {
    set({
      profile: {
        ...profile,
        goals: goalReader.begin(profile.goals, seen.goals),
        relations: peopleReader.begin(profile.relations, seen.people),
      },
    });
    await Promise.all([goalReader.read(), peopleReader.read()]);
  }

  async function read(mine: object): Promise<void> {
    const seen = seeWrites();
    set({ loading: true, error: undefined });
    try {
      const profile = await runner.run(profileApi.getProfile);
      if (loading === mine) await applyProfile(profile, seen);
    } catch (error) {
      if (loading === mine) set({ error });
    }
    if (loading !== mine) return;
    loading = undefined;
    set({ loading: false });
  }

  async function readOn(read: () => Promise<void>): Promise<void> {
    set({ error: undefined });
    await read().catch((error: unknown) => set({ error }));
  }

  return {
    loadMoreGoals: () => readOn(goalReader.readMore),
    loadMoreRelations: () => readOn(peopleReader.readMore),
    /** Loads all people, so that the user can search them. */
    loadAllRelations: () => readOn(peopleReader.readAll),

    /** Loads the profile. After all retries have failed, only a call with `force` sends a new request. */
    loadProfile({ force = false } = {}): Promise<void> {
      if (loading?.done && !force) return loading.done;
      if (force) runner.reset();
      const mine: typeof loading = {};
      loading = mine;
      mine.done = read(mine);
      return mine.done;
    },

    /** Loads the profile repeatedly until its etag differs from the given one. */
    async awaitNewProfile(etag?: string): Promise<void> {
      const mine = {};
      newestWait = mine;
      const isWanted = () =>
        !signal.aborted && newestWait === mine && etag && get().profile?.profile_etag === etag;
      for (const wait of newProfileDelaysMs) {
        if (!isWanted()) return;
        await abortableDelay(wait, signal).catch(() => {});
        if (!isWanted()) return;
        const seen = seeWrites();
        const profile = await profileApi.getProfile().catch(() => undefined);
        if (profile && profile.profile_etag !== etag && isWanted())
          return applyProfile(profile, seen).catch(() => {});
      }
    },
  };
}
