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
  /** The running load. The response to an older request is ignored. */
  let latestLoad: Promise<void> | undefined;
  /** Identifies the latest call of `awaitNewProfile`. Earlier calls stop. */
  let latestWait = {};

  const goalReader = createListReader({
    list: goals,
    readPage: profileApi.listProfileGoals,
    wantedCount: Infinity,
    onProgress: (goalsCursor, loadingMoreGoals) => set({ goalsCursor, loadingMoreGoals }),
  });
  const peopleReader = createListReader({
    list: people,
    readPage: peopleApi.listProfileRelations,
    wantedCount: 0,
    onProgress: (relationsCursor, loadingMoreRelations) =>
      set({ relationsCursor, loadingMoreRelations }),
  });

  /** Returns functions that tell which goals and people have been changed since this call. */
  const watchChanges = () => ({ goals: goals.watchChanges(), people: people.watchChanges() });

  /** Stores a profile, and loads the goals and people that are missing in its response. */
  async function applyProfile(
    profile: Profile,
    isChanged: ReturnType<typeof watchChanges>,
  ): Promise<void> {
    set({
      profile: {
        ...profile,
        goals: goalReader.begin(profile.goals, isChanged.goals),
        relations: peopleReader.begin(profile.relations, isChanged.people),
      },
    });
    await Promise.all([goalReader.read(), peopleReader.read()]);
  }

  async function load(isLatest: () => boolean): Promise<void> {
    const isChanged = watchChanges();
    set({ loading: true, error: undefined });
    try {
      const profile = await runner.run(profileApi.getProfile);
      if (isLatest()) await applyProfile(profile, isChanged);
    } catch (error) {
      if (isLatest()) set({ error });
    }
    if (!isLatest()) return;
    latestLoad = undefined;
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
      if (latestLoad && !force) return latestLoad;
      if (force) runner.reset();
      const thisLoad: Promise<void> = load(() => latestLoad === thisLoad);
      latestLoad = thisLoad;
      return thisLoad;
    },

    /** Loads the profile repeatedly until its etag differs from the given one. */
    async awaitNewProfile(etag?: string): Promise<void> {
      const thisWait = {};
      latestWait = thisWait;
      const isWaiting = () =>
        !signal.aborted && latestWait === thisWait && etag && get().profile?.profile_etag === etag;
      for (const delayMs of newProfileDelaysMs) {
        if (!isWaiting()) return;
        await abortableDelay(delayMs, signal).catch(() => {});
        if (!isWaiting()) return;
        const isChanged = watchChanges();
        const profile = await profileApi.getProfile().catch(() => undefined);
        if (profile && profile.profile_etag !== etag && isWaiting())
          return applyProfile(profile, isChanged).catch(() => {});
      }
    },
  };
}
