import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { type Loaded, useLoaded } from './useLoaded.ts';

interface OwnList<Item> {
  list: Loaded<Item[]>;
  /** The items as they are now, ahead of what is drawn. */
  current: () => readonly Item[];
  /** Shows a change that the service has made. A list that is not there yet is loaded with it. */
  change: (change: (items: readonly Item[]) => Item[]) => void;
  /** Shows a new item, or a known one as it is now. */
  put: (item: Item) => void;
  drop: (id: string) => void;
  /** Looks for what others have changed. */
  refresh: () => Promise<void>;
}

/** A list of the user's own things, which they change one by one. */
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
