import { useLayoutEffect, useRef } from 'react';
import { type Loaded, useLoaded } from './useLoaded.ts';

interface OwnList<Item> {
  list: Loaded<Item[]>;
  /** The items as they are now, ahead of what is drawn. */
  current: () => readonly Item[];
  /** Shows a change that the service has made. A list that is not there yet is loaded with it. */
  change: (change: (items: readonly Item[]) => Item[]) => void;
}

/** A list of the user's own things, which they change one by one. */
export function useOwnList<Item>(load: () => Promise<Item[]>): OwnList<Item> {
  const list = useLoaded('all', load);
  const { value, replace, reload } = list;
  const latest = useRef(value);
  useLayoutEffect(() => void (latest.current = value), [value]);
  return {
    list,
    current: () => latest.current ?? [],
    change(change) {
      if (!latest.current) return void reload();
      latest.current = change(latest.current);
      replace(latest.current);
    },
  };
}
