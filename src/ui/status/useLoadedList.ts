import { useCallback, useRef, useState } from 'react';
import { type Loading, loadInto } from '#base/loading.ts';
import { type Loaded, type Subject, useLoaded } from './useLoaded.ts';

interface List {
  items: unknown[];
}

export interface LoadedList<Value extends List> extends Omit<Loaded<Value>, 'replace'> {
  /** How far the next part has come that the user asked for. */
  more: Loading;
  loadMore: () => Promise<void>;
  /** Loads again unasked: what is there stays as it is where that fails. */
  refresh: () => Promise<void>;
  /** Takes over one change that the user has made. What is not there yet is loaded with it. */
  change: (step: (value: Value) => Value) => void;
}

/**
 * Loads a list part by part: the first one when it appears, and anew for another subject. What a part says besides its
 * items takes the place of what the part before said.
 */
export function useLoadedList<Value extends List>(
  subject: Subject,
  /** Without a known part the first one is asked for. */
  loadPart: (known?: Value) => Promise<Value>,
  idOf: (item: Value['items'][number]) => string | number,
): LoadedList<Value> {
  const { current, replace, refresh: refreshAll, ...list } = useLoaded(subject, () => loadPart());
  const [more, setMore] = useState<Loading & { after?: Value }>({ loading: false });

  const isReadingOn = useRef(false);
  const refresh = useCallback(async () => {
    if (!isReadingOn.current) await refreshAll();
  }, [refreshAll]);

  async function loadMore(): Promise<void> {
    const known = list.value;
    if (!known || list.loading) return;
    // What the user asks for is not lost to a refresh: none is under way from here on.
    replace(known);
    isReadingOn.current = true;
    await loadInto(
      (step) => setMore((before) => ({ ...before, ...step, after: known })),
      async () => {
        const part = await loadPart(known);
        const { value, loading } = current();
        // The user has gone on to another list, or waits for it.
        if (value !== known || loading) return {};
        // What comes again keeps its place, with what is known of it now.
        const items = new Map([...known.items, ...part.items].map((item) => [idOf(item), item]));
        replace({ ...part, items: [...items.values()] });
        return {};
      },
    );
    isReadingOn.current = false;
  }

  return {
    ...list,
    refresh,
    more: more.after === list.value ? more : { loading: false },
    loadMore,
  };
}
