/*
 * Builds the operations on one list of goals or people whose items live with the caller: it reads
 * them through `items` and writes a whole new array through `change`. Removing and adding also
 * register the id in `writes`, whose `merge` then favours the shown list over an earlier response.
 * Replacing an item with `put` registers nothing.
 */
import type { BehaviorEditSession } from '#transport/telemetry/editSession.ts';
import { recordEtagConflictLater } from '#transport/telemetry/laterAnalytics.ts';
import { createOwnWrites } from './ownWrites.ts';

interface List<Item> {
  type: 'goal' | 'relation';
  idOf: (item: Item) => string;
  readItem: (id: string) => Promise<Item>;
  items: () => readonly Item[];
  change: (items: Item[]) => void;
}

/** Creates the functions that read and change the goals or people in the profile store. */
export function heldList<Item extends { etag?: string }>(list: List<Item>) {
  const { type, idOf, readItem, items, change } = list;
  const writes = createOwnWrites(idOf);

  const find = (id: string) => items().find((item) => idOf(item) === id);
  const put = (item: Item) =>
    change(items().map((each) => (idOf(each) === idOf(item) ? item : each)));

  function drop(...ids: readonly string[]): void {
    for (const id of ids) writes.touch(id);
    change(items().filter((item) => !ids.includes(idOf(item))));
  }

  return {
    writes,
    items,
    change,
    find,
    put,
    drop,

    add(item: Item): void {
      // Dropping first registers the id and takes out an older copy, so the item ends up last and
      // only once.
      drop(idOf(item));
      change([...items(), item]);
    },

    /** Loads an outdated item again, so that the next attempt to change it succeeds. */
    async catchUp(id: string, etag: string, session: BehaviorEditSession): Promise<void> {
      // A failed read leaves the list as it is.
      const item = await readItem(id).catch(() => undefined);
      if (!item) return;
      put(item);
      if (item.etag) void recordEtagConflictLater(session, { type, id }, etag, item.etag);
    },
  };
}

export type HeldList<Item extends { etag?: string }> = ReturnType<typeof heldList<Item>>;
