import { useCallback, useRef, useState } from 'react';
import { type Loading, loadInto } from '#base/loading.ts';
import { type Loaded, type Subject, useLoaded } from './useLoaded.ts';

interface List {
  items: unknown[];
}

export interface LoadedList<Value extends List> extends Omit<Loaded<Value>, 'replace'> {
  /** The state of the last request for the next part. */
  more: Loading;
  loadMore: () => Promise<void>;
  /** Whether the user has loaded more than the first part. If so, a refresh would remove the other parts. */
  hasLoadedMore: boolean;
  /** Loads the list again in the background. If this fails, the old list stays, and no error is shown. */
  refresh: () => Promise<void>;
  /**
   * Applies a change that the user has made. If the list hasn't loaded yet, loads the list instead, which already
   * contains the change.
   */
  change: (step: (value: Value) => Value) => void;
}

/** Loads a list in parts. The first part is loaded at once, and again for each new `subject`. */
export function useLoadedList<Value extends List>(
  subject: Subject,
  /** Loads the part after the known items. Without `known`, loads the first part. */
  loadPart: (known?: Value) => Promise<Value>,
  idOf: (item: Value['items'][number]) => string | number,
): LoadedList<Value> {
  const loaded = useLoaded(subject, () => loadPart());
  const { current, replace, refresh: refreshAll, change: changeAll, ...list } = loaded;
  const [more, setMore] = useState<Loading & { after?: Value }>({ loading: false });

  /** The list after the user has loaded more than the first part. */
  const [extendedList, setExtendedList] = useState<Value>();
  const isLoadingMore = useRef(false);
  const refresh = useCallback(async () => {
    if (!isLoadingMore.current) await refreshAll();
  }, [refreshAll]);

  /** The list to which the next part will be added, including the user's changes since the request. */
  const beginning = useRef<Value>(undefined);
  const change = useCallback(
    (step: (value: Value) => Value) => {
      const { value: before } = current();
      changeAll(step);
      const { value: after } = current();
      if (beginning.current === before) beginning.current = after;
      setMore((known) => (known.after === before ? { ...known, after } : known));
      setExtendedList((known) => (known === before ? after : known));
    },
    [current, changeAll],
  );

  async function loadMore(): Promise<void> {
    const known = list.value;
    if (!known || list.loading) return;
    // Setting the value aborts a running refresh. Otherwise, the refresh could remove the new part.
    replace(known);
    isLoadingMore.current = true;
    beginning.current = known;
    await loadInto(
      (step) => {
        const { value: after } = current();
        setMore((before) => ({ ...before, ...step, after }));
      },
      async () => {
        let from = known;
        let part = await loadPart(from);
        // If the user has removed items since the request, the next part begins at another item. So request the part
        // again.
        while (current().value !== from && current().value === beginning.current) {
          from = beginning.current!;
          part = await loadPart(from);
        }
        const { value, loading } = current();
        // Discard the part if the user has opened another list, or if the list is being loaded again.
        if (value !== from || loading) return {};
        // If the part contains a known item again, use the new version at the old position.
        const items = new Map([...from.items, ...part.items].map((item) => [idOf(item), item]));
        const joined = { ...part, items: [...items.values()] };
        replace(joined);
        setExtendedList(joined);
        return {};
      },
    );
    isLoadingMore.current = false;
  }

  return {
    ...list,
    refresh,
    change,
    more: more.after === list.value ? more : { loading: false },
    loadMore,
    hasLoadedMore: extendedList !== undefined && extendedList === list.value,
  };
}
