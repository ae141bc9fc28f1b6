import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import { ignoreNotFound, ReportedFailure } from '#transport/failures/errors.ts';
import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { ProfileGoalInput, ProfileGoalStatePatch } from '../profileCalls.ts';
import type { ProfileList, ProfileLists } from './profileLists.ts';
import type { ProfileScope } from './state.ts';

const withPatch = (
  goal: ProfileGoal,
  { due_at, ...patch }: ProfileGoalStatePatch,
): ProfileGoal => ({
  ...goal,
  ...patch,
  due_at: due_at === undefined ? goal.due_at : (due_at ?? undefined),
});

/**
 * Creates the actions that change goals and people. Each resolves with whether the change was saved, and stores an
 * error as `goalActionError` instead of throwing, also for people.
 */
export function changeActions({ get, set, signal }: ProfileScope, { goals, people }: ProfileLists) {
  /** Runs a request. If it fails, calls `catchUp` and stores the error. */
  async function attempt(
    request: () => Promise<unknown>,
    catchUp?: (failure: unknown) => Promise<unknown>,
  ): Promise<boolean> {
    set({ goalActionError: undefined });
    try {
      await request();
      return !signal.aborted;
    } catch (goalActionError) {
      if (!signal.aborted) await catchUp?.(goalActionError);
      // Only now, because another change may begin during `catchUp` and remove the error.
      set({ goalActionError });
      return false;
    }
  }

  /**
   * Changes an existing item, unless another change of this item is running. `sourceIds` are other items that the
   * request needs, so they must not be changing, either.
   */
  async function changeItem<Item extends { etag?: string }>(
    list: ProfileList<Item>,
    id: string,
    request: (etag: string) => Promise<unknown>,
    sourceIds: readonly string[] = [],
  ): Promise<boolean> {
    const etag = list.find(id)?.etag;
    if (!etag || [id, ...sourceIds].some(list.isSaving)) return false;
    const session = beginEditSession();
    const endSaving = list.beginSaving(id);
    try {
      return await attempt(
        () => request(etag),
        (failure) =>
          Promise.all([id, ...sourceIds].map((each) => list.catchUp(failure, each, session))),
      );
    } finally {
      endSaving();
    }
  }

  /** Runs a deletion or a merge, unless another one is running. */
  async function whileSaving(change: () => Promise<boolean>): Promise<boolean> {
    if (get().savingResource) return false;
    set({ savingResource: true });
    try {
      return await change();
    } finally {
      set({ savingResource: false });
    }
  }

  /**
   * Throws if another device has changed one of the people. The merge deletes these people, so the user should see the
   * change first.
   */
  async function requireUnchanged(ids: readonly string[]): Promise<void> {
    const latest = await Promise.all(ids.map((id) => peopleApi.getProfileRelation(id)));
    if (latest.some(({ relation_id: id, etag }) => people.find(id)?.etag !== etag))
      throw new ReportedFailure('Changed elsewhere', undefined, 409);
  }

  return {
    /** Shows the change at once, and reverts it if the request fails. */
    async updateGoalState(id: string, patch: ProfileGoalStatePatch): Promise<boolean> {
      const goal = goals.find(id);
      if (!goal) return false;
      return changeItem(goals, id, async (etag) => {
        goals.replace(withPatch(goal, patch));
        try {
          goals.replace(await profileApi.updateProfileGoalState(id, patch, etag));
        } catch (failure) {
          goals.replace(goal);
          throw failure;
        }
      });
    },

    createGoal: (input: ProfileGoalInput, formId?: string) =>
      attempt(async () => goals.add(await profileApi.createProfileGoal(input, formId))),

    updateGoal: (id: string, input: ProfileGoalInput) =>
      changeItem(goals, id, async (etag) =>
        goals.replace(await profileApi.updateProfileGoal(id, input, etag)),
      ),

    deleteGoal: (id: string) =>
      whileSaving(() =>
        changeItem(goals, id, async (etag) => {
          await profileApi.deleteProfileGoal(id, etag).catch(ignoreNotFound);
          goals.remove(id);
        }),
      ),

    createRelation: (input: ProfileRelationInput, formId?: string) =>
      attempt(async () => people.add(await peopleApi.createProfileRelation(input, formId))),

    updateRelation: (id: string, input: ProfileRelationInput) =>
      changeItem(people, id, async (etag) =>
        people.replace(await peopleApi.updateProfileRelation(id, input, etag)),
      ),

    deleteRelation: (id: string) =>
      whileSaving(() =>
        changeItem(people, id, async (etag) => {
          await peopleApi.deleteProfileRelation(id, etag).catch(ignoreNotFound);
          people.remove(id);
        }),
      ),

    /** Merges several people into one. `merged` contains the fields of the resulting person. */
    async mergeRelations(
      target: string,
      sources: readonly string[],
      merged?: ProfileRelationInput,
    ): Promise<boolean> {
      if (sources.length === 0) return false;
      const merge = async (etag: string) => {
        await requireUnchanged(sources);
        people.replace(await peopleApi.mergeProfileRelations(target, sources, etag, merged));
        people.remove(...sources);
      };
      return whileSaving(() => changeItem(people, target, merge, sources));
    },
  };
}
