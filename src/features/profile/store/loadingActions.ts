import { abortableDelay } from '#base/abortable.ts';
import { peopleApi } from '#features/people/api.ts';
import type { ProfileRelation } from '#features/people/relation.ts';
import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { Profile } from '../profile.ts';
import { createListReader } from './listReader.ts';
import type { WritesSeen } from './ownWrites.ts';
import { changeProfile, type ProfileScope, type ProfileWrites } from './state.ts';

/** In milliseconds. The service takes its time to learn from what was said. */
const waitsForNews = [2000, 4000, 8000, 16_000, ...Array.from({ length: 18 }, () => 30_000)];

/** Reading the profile, and those of its goals and people that it does not hold itself. */
export function loadingActions(scope: ProfileScope, writes: ProfileWrites) {
  const { get, set, signal } = scope;
  const reader = createRetryRunner();
  signal.addEventListener('abort', reader.reset);
  /** The read under way. A newer one makes it void. */
  let loading: { done?: Promise<void> } | undefined;
  let newestWait = {};

  const goalList = createListReader<ProfileGoal>({
    writes: writes.goals,
    readPage: profileApi.listProfileGoals,
    wanted: Infinity,
    change: (merge) => changeProfile(scope, ({ goals }) => ({ goals: merge(goals) })),
    tell: (goalsCursor, loadingMoreGoals) => set({ goalsCursor, loadingMoreGoals }),
  });
  const peopleList = createListReader<ProfileRelation>({
    writes: writes.people,
    readPage: peopleApi.listProfileRelations,
    wanted: 0,
    change: (merge) => changeProfile(scope, ({ relations }) => ({ relations: merge(relations) })),
    tell: (relationsCursor, loadingMoreRelations) => set({ relationsCursor, loadingMoreRelations }),
  });

  const seeWrites = () => ({ goals: writes.goals.see(), people: writes.people.see() });

  /** Takes a profile that was read, and reads on where it leaves out what is wanted. */
  async function applyProfile(
    profile: Profile,
    seen: Record<keyof ProfileWrites, WritesSeen>,
  ): Promise<void> {
    const held = get().profile;
    const goals = goalList.begin(profile.goals, seen.goals, held?.goals);
    const relations = peopleList.begin(profile.relations, seen.people, held?.relations);
    set({ profile: { ...profile, goals, relations } });
    await Promise.all([goalList.read(), peopleList.read()]);
  }

  async function read(mine: object): Promise<void> {
    const seen = seeWrites();
    set({ loading: true, error: undefined });
    try {
      const profile = await reader.run(profileApi.getProfile);
      if (loading === mine) await applyProfile(profile, seen);
    } catch (error) {
      if (loading === mine) set({ error });
    }
    if (loading !== mine) return;
    loading = undefined;
    set({ loading: false });
  }

  async function readMore({ readMore: readOn }: Pick<typeof goalList, 'readMore'>): Promise<void> {
    set({ error: undefined });
    await readOn().catch((error: unknown) => set({ error }));
  }

  return {
    loadMoreGoals: () => readMore(goalList),
    loadMoreRelations: () => readMore(peopleList),

    /** A read that failed stays failed until a forced one. */
    loadProfile(force = false): Promise<void> {
      if (loading?.done && !force) return loading.done;
      if (force) reader.reset();
      const mine: typeof loading = {};
      loading = mine;
      mine.done = read(mine);
      return mine.done;
    },

    /** Reads the profile again until it is no longer the one with this etag. */
    async awaitNewProfile(etag?: string): Promise<void> {
      const mine = {};
      newestWait = mine;
      const isWanted = () =>
        !signal.aborted && newestWait === mine && etag && get().profile?.profile_etag === etag;
      for (const wait of waitsForNews) {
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
