import { abortableDelay } from '#base/abortable.ts';
import { peopleApi } from '#features/people/api.ts';
import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { Profile } from '../profile.ts';
import type { GoalWrites, GoalWritesSeen } from './goalWrites.ts';
import { peopleBeyond } from './peopleBeyond.ts';
import { changeProfile, type ProfileScope } from './state.ts';

/** The profile itself holds no more goals and people than this. */
const firstPageSize = 100;

/** In milliseconds. The service takes its time to learn from what was said. */
const waitsForNews = [2000, 4000, 8000, 16_000, ...Array.from({ length: 18 }, () => 30_000)];

/** Reading the profile, and those of its goals and people that it does not hold itself. */
export function loadingActions(scope: ProfileScope, writes: GoalWrites) {
  const { get, set, signal } = scope;
  const reader = createRetryRunner();
  signal.addEventListener('abort', reader.reset);
  /** The read under way. A newer one makes it void, as it does the reading of further goals. */
  let loading: { done?: Promise<void> } | undefined;
  let goalPaging: { done?: Promise<void> } | undefined;
  let newestWait = {};

  async function readGoals(mine: object): Promise<void> {
    const seen = writes.see();
    const read: ProfileGoal[] = [];
    const asked = new Set<string>();
    let token = '';
    do {
      asked.add(token);
      const page = await profileApi.listProfileGoals(token || undefined);
      if (goalPaging !== mine) return;
      token = page.next_page_token;
      read.push(...page.items);
      changeProfile(scope, ({ goals }) => ({ goals: writes.merge(seen, read, goals, !token) }));
      set({ goalsCursor: { token, hasMore: Boolean(token) } });
      if (asked.has(token) && token) throw invalidReply('profile goal cursor did not advance');
    } while (token);
  }

  /** Reads all goals, from the first page on, so that those which are gone disappear. */
  function loadMoreGoals(): Promise<void> {
    if (goalPaging?.done) return goalPaging.done;
    if (!get().profile) return Promise.resolve();
    const mine: typeof goalPaging = {};
    goalPaging = mine;
    const change = (step: Parameters<typeof set>[0]) => {
      if (goalPaging === mine) set(step);
    };
    set({ loadingMoreGoals: true, error: undefined });
    mine.done = readGoals(mine)
      .catch((error: unknown) => change({ error }))
      .finally(() => {
        change({ loadingMoreGoals: false });
        if (goalPaging === mine) goalPaging = undefined;
      });
    return mine.done;
  }

  /** Takes a profile that was read, and reads the goals that it leaves out. People who were read before stay. */
  async function applyProfile(profile: Profile, seen: GoalWritesSeen): Promise<void> {
    const { goals = [], relations = [] } = get().profile ?? {};
    const hasMoreGoals = profile.goals.length >= firstPageSize;
    const hasMorePeople = profile.relations.length >= firstPageSize;
    const others = hasMorePeople ? peopleBeyond(profile.relations, relations) : [];
    goalPaging = undefined;
    set({
      profile: {
        ...profile,
        goals: writes.merge(seen, profile.goals, goals, !hasMoreGoals),
        relations: [...profile.relations, ...others],
      },
      goalsCursor: { token: '', hasMore: hasMoreGoals },
      loadingMoreGoals: false,
    });
    if (others.length === 0) set({ relationsCursor: { token: '', hasMore: hasMorePeople } });
    if (hasMoreGoals) await loadMoreGoals();
  }

  async function read(mine: object): Promise<void> {
    const seen = writes.see();
    goalPaging = undefined;
    set({ loading: true, loadingMoreGoals: false, error: undefined });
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

  return {
    loadMoreGoals,

    /** A read that failed stays failed until a forced one. */
    loadProfile(force = false): Promise<void> {
      if (loading?.done && !force) return loading.done;
      if (force) reader.reset();
      const mine: typeof loading = {};
      loading = mine;
      mine.done = read(mine);
      return mine.done;
    },

    async loadMoreRelations(): Promise<void> {
      if (get().loadingMoreRelations || !get().profile) return;
      set({ loadingMoreRelations: true });
      try {
        const page = await peopleApi.listProfileRelations(get().relationsCursor.token || undefined);
        changeProfile(scope, ({ relations }) => {
          const known = new Set(relations.map(({ relation_id }) => relation_id));
          const others = page.items.filter(({ relation_id }) => !known.has(relation_id));
          return { relations: [...relations, ...others] };
        });
        const token = page.next_page_token;
        set({ relationsCursor: { token, hasMore: Boolean(token) } });
      } catch (error) {
        set({ error });
      } finally {
        set({ loadingMoreRelations: false });
      }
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
        const seen = writes.see();
        const profile = await profileApi.getProfile().catch(() => undefined);
        if (profile && profile.profile_etag !== etag && isWanted())
          return applyProfile(profile, seen);
      }
    },
  };
}
