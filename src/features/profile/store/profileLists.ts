/*
 * Gives goals and people the same list operations on top of the profile store. No copy of the
 * items is kept here: reads go to the current profile, and writes store a new array in it.
 * `savingIds` in the state and a change log per list together tell a reader which items a slow
 * response must not overwrite. A save calls `beginSaving`, replaces or removes items, and then
 * calls the returned function, which logs the change.
 */
import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { createChangeLog, type IsChanged } from '#transport/calls/changeLog.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import type { BehaviorEditSession } from '#transport/telemetry/editSession.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import type { ProfileScope } from './state.ts';

interface ListOptions<Item> {
  type: 'goal' | 'relation';
  idOf: (item: Item) => string;
  readItem: (id: string) => Promise<Item>;
  items: () => readonly Item[];
  setItems: (items: Item[]) => void;
}

function profileList<Item extends { etag?: string }>(
  { get, set }: ProfileScope,
  options: ListOptions<Item>,
) {
  const { type, idOf, readItem, items, setItems } = options;
  const changes = createChangeLog();

  const isSaving = (id: string): boolean => get().savingIds.includes(id);
  const find = (id: string) => items().find((item) => idOf(item) === id);
  // Keeps the item's position, and adds nothing if the id is not in the list. It logs no change
  // itself; for an edit, the end of the save does that.
  const replace = (item: Item) =>
    setItems(items().map((each) => (idOf(each) === idOf(item) ? item : each)));

  function remove(...ids: readonly string[]): void {
    // Logged so that a response requested earlier can't bring these items back.
    for (const id of ids) changes.add(id);
    setItems(items().filter((item) => !ids.includes(idOf(item))));
  }

  return {
    idOf,
    items,
    setItems,
    find,
    replace,
    remove,

    add(item: Item): void {
      // Avoids a duplicate, and logs the id so that an earlier response, which lacks the new item,
      // doesn't remove it.
      remove(idOf(item));
      setItems([...items(), item]);
    },

    isSaving,

    /** Marks an item as being saved. Returns a function that removes the mark. */
    beginSaving(id: string): () => void {
      set(({ savingIds }) => ({ savingIds: [...savingIds, id] }));
      return () => {
        // Logged before the mark goes, so that a watcher finds the item changed without a gap
        // between the save and its end.
        changes.add(id);
        set(({ savingIds }) => ({ savingIds: savingIds.filter((each) => each !== id) }));
      };
    },

    /** Returns a function that tells whether an item is being saved, or has been changed since this call. */
    watchChanges(): IsChanged {
      const isChanged = changes.watch();
      return (id) => isSaving(id) || isChanged(id);
    },

    /** If a change has failed because another device has changed or deleted the item, loads the item again. */
    catchUp(failure: unknown, id: string, session: BehaviorEditSession): Promise<void> {
      // Read before the item is loaded again, because `replace` overwrites the held etag that the
      // conflict record needs.
      const etag = find(id)?.etag;
      return refetchAfterConflict(failure, {
        read: () => readItem(id),
        put(item) {
          replace(item);
          if (etag && item.etag && item.etag !== etag)
            recordEtagConflict(session, { type, id }, etag, item.etag);
        },
        drop: () => remove(id),
      });
    },
  };
}

export type ProfileList<Item extends { etag?: string }> = ReturnType<typeof profileList<Item>>;

/** Creates the functions that read and change the goals and the people in the profile store. */
export function profileLists(scope: ProfileScope) {
  const { get, set } = scope;
  // Without a profile there is nothing to hold the items, so the state stays as it is.
  const change = (members: { goals: ProfileGoal[] } | { relations: ProfileRelation[] }) =>
    set(({ profile }) => (profile ? { profile: { ...profile, ...members } } : {}));
  return {
    goals: profileList<ProfileGoal>(scope, {
      type: 'goal',
      idOf: ({ goal_id }) => goal_id,
      readItem: profileApi.getProfileGoal,
      items: () => get().profile?.goals ?? [],
      setItems: (goals) => change({ goals }),
    }),
    people: profileList<ProfileRelation>(scope, {
      type: 'relation',
      idOf: ({ relation_id }) => relation_id,
      readItem: peopleApi.getProfileRelation,
      items: () => get().profile?.relations ?? [],
      setItems: (relations) => change({ relations }),
    }),
  };
}

export type ProfileLists = ReturnType<typeof profileLists>;
