import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import {
  ignoreNotFound,
  isNotFoundError,
  isStaleEditError,
  ReportedFailure,
} from '#transport/failures/errors.ts';
import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { ProfileGoalInput, ProfileGoalStatePatch } from '../profileCalls.ts';
import type { HeldList } from './heldList.ts';
import type { ProfileLists } from './profileLists.ts';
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
 * error in the state instead of throwing.
 */
export function changeActions({ get, set, signal }: ProfileScope, { goals, people }: ProfileLists) {
  async function save(
    change: () => Promise<unknown>,
    catchUp?: () => Promise<void>,
  ): Promise<boolean> {
    if (get().savingResource) return false;
    set({ savingResource: true, goalActionError: undefined });
    try {
      await change();
      return !signal.aborted;
    } catch (goalActionError) {
      set({ goalActionError });
      if (isStaleEditError(goalActionError) && !signal.aborted) await catchUp?.();
      return false;
    } finally {
      set({ savingResource: false });
    }
  }

  /** Changes an existing item, unless another change of this item is running. */
  async function saveHeld<Item extends { etag?: string }>(
    { find, writes: { isWriting, begin }, catchUp }: HeldList<Item>,
    id: string,
    change: (etag: string) => Promise<unknown>,
  ): Promise<boolean> {
    const etag = find(id)?.etag;
    if (!etag || isWriting(id) || get().savingResource) return false;
    const session = beginEditSession();
    const end = begin(id);
    try {
      return await save(
        () => change(etag),
        () => catchUp(id, etag, session),
      );
    } finally {
      end();
    }
  }

  /** Removes an item from the list if another device has deleted it. */
  const dropIfGone = (list: Pick<HeldList<never>, 'drop'>, id: string) => (failure: unknown) => {
    if (isNotFoundError(failure)) list.drop(id);
    throw failure;
  };

  /** If a merge fails because another device has deleted one of the people, removes that person from the list. */
  async function dropDeletedPeople(ids: readonly string[], failure: unknown): Promise<never> {
    if (isNotFoundError(failure))
      await Promise.allSettled(
        ids.map((id) => peopleApi.getProfileRelation(id).catch(dropIfGone(people, id))),
      );
    throw failure;
  }

  /**
   * Throws if another device has changed one of the people. The merge deletes these people, so the user should see the
   * change first.
   */
  async function requireKnown(ids: readonly string[]): Promise<void> {
    const latest = await Promise.all(ids.map((id) => peopleApi.getProfileRelation(id)));
    const changed = latest.filter(({ relation_id: id, etag }) => people.find(id)?.etag !== etag);
    for (const person of changed) people.put(person);
    if (changed.length > 0) throw new ReportedFailure('Changed elsewhere', undefined, 409);
  }

  return {
    /** Shows the change at once, and reverts it if the request fails. */
    async updateGoalState(id: string, patch: ProfileGoalStatePatch): Promise<boolean> {
      const before = goals.find(id);
      if (!before?.etag || goals.writes.isWriting(id)) return false;
      const session = beginEditSession();
      const end = goals.writes.begin(id);
      set(({ updatingGoalIds }) => ({
        goalActionError: undefined,
        updatingGoalIds: [...updatingGoalIds, id],
      }));
      goals.put(withPatch(before, patch));
      try {
        goals.put(
          await profileApi
            .updateProfileGoalState(id, patch, before.etag)
            .catch(dropIfGone(goals, id)),
        );
        return !signal.aborted;
      } catch (goalActionError) {
        set({ goalActionError });
        goals.put(before);
        if (isStaleEditError(goalActionError) && !signal.aborted)
          await goals.catchUp(id, before.etag, session);
        return false;
      } finally {
        end();
        set(({ updatingGoalIds }) => ({
          updatingGoalIds: updatingGoalIds.filter((each) => each !== id),
        }));
      }
    },

    createGoal: (input: ProfileGoalInput, form?: string) =>
      save(async () => goals.add(await profileApi.createProfileGoal(input, form))),

    updateGoal: (id: string, input: ProfileGoalInput) =>
      saveHeld(goals, id, async (etag) =>
        goals.put(await profileApi.updateProfileGoal(id, input, etag).catch(dropIfGone(goals, id))),
      ),

    deleteGoal: (id: string) =>
      saveHeld(goals, id, async (etag) => {
        await profileApi.deleteProfileGoal(id, etag).catch(ignoreNotFound);
        goals.drop(id);
      }),

    createRelation: (input: ProfileRelationInput, form?: string) =>
      save(async () => people.add(await peopleApi.createProfileRelation(input, form))),

    updateRelation: (id: string, input: ProfileRelationInput) =>
      saveHeld(people, id, async (etag) =>
        people.put(
          await peopleApi.updateProfileRelation(id, input, etag).catch(dropIfGone(people, id)),
        ),
      ),

    deleteRelation: (id: string) =>
      saveHeld(people, id, async (etag) => {
        await peopleApi.deleteProfileRelation(id, etag).catch(ignoreNotFound);
        people.drop(id);
      }),

    /** Merges several people into one. `merged` contains the fields of the resulting person. */
    async mergeRelations(
      target: string,
      sources: readonly string[],
      merged?: ProfileRelationInput,
    ): Promise<boolean> {
      if (sources.length === 0) return false;
      return saveHeld(people, target, async (etag) => {
        people.put(
          await requireKnown(sources)
            .then(() => peopleApi.mergeProfileRelations(target, sources, etag, merged))
            .catch((failure: unknown) => dropDeletedPeople([target, ...sources], failure)),
        );
        people.drop(...sources);
      });
    },
  };
}
