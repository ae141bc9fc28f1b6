import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { type Loaded, useLoaded } from './useLoaded.ts';

interface OwnList<Item> {
  list: Loaded<Item[]>;
  /** Returns the latest items, even if the component hasn't rendered with these items yet. */
  current: () => readonly Item[];
  /**
   * Applies a change that the service has saved. If the list hasn't loaded yet, loads the list instead, which already
   * contains the change.
   */
  change: (change: (items: readonly Item[]) => Item[]) => void;
  /** Adds an item, or replaces the item with the same id. */
  put: (item: Item) => void;
  drop: (id: string) => void;
  /** Loads changes that were made elsewhere. */
  refresh: () => Promise<void>;
}

/** Loads a list of the user's own items, which the user changes one by one. */
export function useOwnList<Item>(
  load: () => Promise<Item[]>,
  idOf: (item: Item) => string,
): OwnList<Item> {
  const list = useLoaded('all', load);
  const { current, refresh, change } = list;
  useRevalidation(refresh, { canRefresh: isNobodyWriting });
  return {
    list,
    current: () => current().value ?? [],
    change,
    put: (item) =>
      change((items) => [...new Map([...items, item].map((each) => [idOf(each), each])).values()]),
    drop: (id) => change((items) => items.filter((each) => idOf(each) !== id)),
    refresh,
  };
}
