import { peopleApi } from '#features/people/api.ts';
import type { ProfileRelationInput } from '#features/people/calls.ts';
import type { ProfileRelation } from '#features/people/relation.ts';
import { errorCode, isNotFoundError } from '#transport/failures/errors.ts';
import { type BehaviorEditSession, beginEditSession } from '#transport/telemetry/editSession.ts';
import { recordEtagConflictLater } from '#transport/telemetry/laterAnalytics.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { ProfileGoalInput, ProfileGoalStatePatch } from '../profileCalls.ts';
import type { GoalWrites } from './goalWrites.ts';
import { changeProfile, type ProfileScope } from './state.ts';

/** What a change was made against. */
interface Target {
  type: 'goal' | 'relation';
  id: string;
  etag: string;
}

/** It was changed or deleted elsewhere. */
const isStale = (failure: unknown) =>
  errorCode(failure) === 'PROFILE_RESOURCE_ETAG_MISMATCH' || isNotFoundError(failure);

const withPatch = (
  goal: ProfileGoal,
  { due_at, ...patch }: ProfileGoalStatePatch,
): ProfileGoal => ({
  ...goal,
  ...patch,
  due_at: due_at === undefined ? goal.due_at : (due_at ?? undefined),
});

/**
 * What changes goals and people. Each action tells whether the change was saved and never fails; why not stands in the
 * state. Only one goal or person is made, written, deleted or merged at a time.
 */
export function changeActions(
  scope: ProfileScope,
  writes: GoalWrites,
  loadProfile: (force: boolean) => Promise<void>,
) {
  const { get, set, signal } = scope;
  const goalOf = (id: string) => get().profile?.goals.find(({ goal_id }) => goal_id === id);
  const relationOf = (id: string) =>
    get().profile?.relations.find(({ relation_id }) => relation_id === id);

  const putGoal = (goal: ProfileGoal) =>
    changeProfile(scope, ({ goals }) => ({
      goals: goals.map((each) => (each.goal_id === goal.goal_id ? goal : each)),
    }));

  const putRelation = (relation: ProfileRelation, without: readonly string[] = []) =>
    changeProfile(scope, ({ relations }) => ({
      relations: relations.flatMap((each) => {
        if (each.relation_id === relation.relation_id) return relation;
        return without.includes(each.relation_id) ? [] : each;
      }),
    }));

  const dropGoal = (id: string) =>
    changeProfile(scope, ({ goals }) => ({
      goals: goals.filter(({ goal_id }) => goal_id !== id),
    }));

  const dropRelation = (id: string) =>
    changeProfile(scope, ({ relations }) => ({
      relations: relations.filter(({ relation_id }) => relation_id !== id),
    }));

  async function readAgain({ type, id }: Target): Promise<void> {
    try {
      if (type === 'goal') putGoal(await profileApi.getProfileGoal(id));
      else putRelation(await peopleApi.getProfileRelation(id));
    } catch (failure) {
      if (!isNotFoundError(failure)) return;
      if (type === 'goal') dropGoal(id);
      else dropRelation(id);
    }
  }

  /** Brings what is held up to date after it turned out to be old. */
  async function catchUp(session: BehaviorEditSession, target?: Target): Promise<void> {
    if (target?.type !== 'goal') await loadProfile(true);
    if (!target) return;
    // A long list holds people whom the profile itself leaves out.
    await readAgain(target);
    const held = target.type === 'goal' ? goalOf(target.id) : relationOf(target.id);
    if (held?.etag) void recordEtagConflictLater(session, target, target.etag, held.etag);
  }

  async function save(change: () => Promise<void>, target?: Target): Promise<boolean> {
    if (get().savingResource) return false;
    const session = beginEditSession();
    set({ savingResource: true, goalActionError: undefined });
    try {
      await change();
      return !signal.aborted;
    } catch (goalActionError) {
      set({ goalActionError });
      if (isStale(goalActionError) && !signal.aborted) await catchUp(session, target);
      return false;
    } finally {
      set({ savingResource: false });
    }
  }

  async function saveGoal(id: string, change: (etag: string) => Promise<void>): Promise<boolean> {
    const etag = goalOf(id)?.etag;
    if (!etag || writes.isWriting(id) || get().savingResource) return false;
    const end = writes.begin(id);
    try {
      return await save(() => change(etag), { type: 'goal', id, etag });
    } finally {
      end();
    }
  }

  async function saveRelation(
    id: string,
    change: (etag: string) => Promise<void>,
  ): Promise<boolean> {
    const etag = relationOf(id)?.etag;
    if (!etag) return false;
    const isSaved = await save(() => change(etag), { type: 'relation', id, etag });
    // A read that began before does not know of the change.
    if (isSaved && get().loading) void loadProfile(true);
    return isSaved;
  }

  return {
    /** Shows the change at once, and takes it back when it fails. */
    async updateGoalState(id: string, patch: ProfileGoalStatePatch): Promise<boolean> {
      const before = goalOf(id);
      if (!before?.etag || writes.isWriting(id)) return false;
      const session = beginEditSession();
      const end = writes.begin(id);
      set(({ updatingGoalIds }) => ({
        goalActionError: undefined,
        updatingGoalIds: [...updatingGoalIds, id],
      }));
      putGoal(withPatch(before, patch));
      try {
        putGoal(await profileApi.updateProfileGoalState(id, patch, before.etag));
        return !signal.aborted;
      } catch (goalActionError) {
        set({ goalActionError });
        putGoal(before);
        if (isStale(goalActionError) && !signal.aborted)
          await catchUp(session, { type: 'goal', id, etag: before.etag });
        return false;
      } finally {
        end();
        set(({ updatingGoalIds }) => ({
          updatingGoalIds: updatingGoalIds.filter((each) => each !== id),
        }));
      }
    },

    createGoal: (input: ProfileGoalInput) =>
      save(async () => {
        const goal = await profileApi.createProfileGoal(input);
        writes.touch(goal.goal_id);
        changeProfile(scope, ({ goals }) => ({
          goals: [...goals.filter(({ goal_id }) => goal_id !== goal.goal_id), goal],
        }));
      }),

    updateGoal: (id: string, input: ProfileGoalInput) =>
      saveGoal(id, async (etag) => putGoal(await profileApi.updateProfileGoal(id, input, etag))),

    deleteGoal: (id: string) =>
      saveGoal(id, async (etag) => {
        await profileApi.deleteProfileGoal(id, etag);
        dropGoal(id);
      }),

    async createRelation(input: ProfileRelationInput): Promise<boolean> {
      const isSaved = await save(async () => {
        const relation = await peopleApi.createProfileRelation(input);
        changeProfile(scope, ({ relations }) => ({ relations: [...relations, relation] }));
      });
      if (isSaved && get().loading) void loadProfile(true);
      return isSaved;
    },

    updateRelation: (id: string, input: ProfileRelationInput) =>
      saveRelation(id, async (etag) =>
        putRelation(await peopleApi.updateProfileRelation(id, input, etag)),
      ),

    deleteRelation: (id: string) =>
      saveRelation(id, async (etag) => {
        await peopleApi.deleteProfileRelation(id, etag);
        dropRelation(id);
      }),

    /** Makes one person out of several; `merged` is what is kept of them. */
    async mergeRelations(
      target: string,
      sources: readonly string[],
      merged?: ProfileRelationInput,
    ): Promise<boolean> {
      if (sources.length === 0) return false;
      return saveRelation(target, async (etag) =>
        putRelation(await peopleApi.mergeProfileRelations(target, sources, etag, merged), sources),
      );
    },
  };
}
