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
  /** Whether the user has gone on to a further part: a refresh would put them back to the beginning. */
  hasReadOn: boolean;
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
  const loaded = useLoaded(subject, () => loadPart());
  const { current, replace, refresh: refreshAll, change: changeAll, ...list } = loaded;
  const [more, setMore] = useState<Loading & { after?: Value }>({ loading: false });

  /** The list with the further parts that the user has read. */
  const [readOn, setReadOn] = useState<Value>();
  const isReadingOn = useRef(false);
  const refresh = useCallback(async () => {
    if (!isReadingOn.current) await refreshAll();
  }, [refreshAll]);

  /** What the further part goes on from, with what the user has changed in it since. */
  const beginning = useRef<Value>(undefined);
  const change = useCallback(
    (step: (value: Value) => Value) => {
      const { value: before } = current();
      changeAll(step);
      const { value: after } = current();
      if (beginning.current === before) beginning.current = after;
      setMore((known) => (known.after === before ? { ...known, after } : known));
      setReadOn((known) => (known === before ? after : known));
    },
    [current, changeAll],
  );

  async function loadMore(): Promise<void> {
    const known = list.value;
    if (!known || list.loading) return;
    // What the user asks for is not lost to a refresh: none is under way from here on.
    replace(known);
    isReadingOn.current = true;
    beginning.current = known;
    await loadInto(
      (step) => {
        const { value: after } = current();
        setMore((before) => ({ ...before, ...step, after }));
      },
      async () => {
        let from = known;
        let part = await loadPart(from);
        // Where the next part begins depends on what is left of those before.
        while (current().value !== from && current().value === beginning.current) {
          from = beginning.current!;
          part = await loadPart(from);
        }
        const { value, loading } = current();
        // The user has gone on to another list, or waits for it.
        if (value !== from || loading) return {};
        // What comes again keeps its place, with what is known of it now.
        const items = new Map([...from.items, ...part.items].map((item) => [idOf(item), item]));
        const joined = { ...part, items: [...items.values()] };
        replace(joined);
        setReadOn(joined);
        return {};
      },
    );
    isReadingOn.current = false;
  }

  return {
    ...list,
    refresh,
    change,
    more: more.after === list.value ? more : { loading: false },
    loadMore,
    hasReadOn: readOn !== undefined && readOn === list.value,
  };
}
