import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type Loading, loadInto } from '#base/loading.ts';

export interface Loaded<Value> extends Loading {
  /** Absent until it has been loaded. */
  value?: Value;
  /** Settles with the load, whether it succeeds or not. */
  reload: () => Promise<void>;
  /** Takes over what the user has changed. */
  replace: (value: Value) => void;
}

interface Refreshable<Value> extends Loaded<Value> {
  /** Loads again unasked: what is there stays as it is where that fails. */
  refresh: () => Promise<void>;
}

export type Subject = string | number | undefined;

/**
 * Loads what a component shows: when it appears, and anew for another subject, under which nothing of the one before is
 * seen. Only the newest load counts. Without a subject there is nothing to load. A load that goes on from what is there
 * is given it.
 */
export function useLoaded<Value>(
  subject: Subject,
  load: (signal: AbortSignal, before?: Value) => Promise<Value>,
): Refreshable<Value> {
  const unloaded = { subject, loading: subject !== undefined };
  const [known, setKnown] = useState<{ subject: Subject; value?: Value } & Loading>(unloaded);
  if (known.subject !== subject) setKnown(unloaded);
  const latestLoad = useRef((signal: AbortSignal) => load(signal));
  const isThere = useRef(false);
  useLayoutEffect(() => {
    latestLoad.current = (signal) => load(signal, known.value);
    isThere.current = known.value !== undefined;
  });

  /** Each subject has its own: whoever comes late for an earlier one stops nothing of this one. */
  const { begin, stop } = useMemo(() => {
    let newest: AbortController | undefined;
    return {
      /** Returns what changes the state until somebody else begins to. */
      begin() {
        newest?.abort();
        newest = new AbortController();
        const { signal } = newest;
        const change = (step: { value?: Value } & Partial<Loading>) => {
          // Asked now: what was taken over counts, though a new load begins before it is drawn.
          if (signal.aborted) return;
          setKnown((before) => (before.subject === subject ? { ...before, ...step } : before));
        };
        return { signal, change };
      },
      stop: () => newest?.abort(),
    };
  }, [subject]);
  const reload = useCallback(() => {
    const { signal, change } = begin();
    return loadInto(change, async () => ({ value: await latestLoad.current(signal) }));
  }, [begin]);
  const refresh = useCallback(async () => {
    if (!isThere.current) return reload();
    const { signal, change } = begin();
    const value = await latestLoad.current(signal).catch(() => undefined);
    change(value === undefined ? { loading: false } : { value, loading: false, error: undefined });
  }, [begin, reload]);
  const replace = useCallback(
    (value: Value) => begin().change({ value, loading: false, error: undefined }),
    [begin],
  );

  useEffect(() => {
    if (subject !== undefined) void reload();
    return stop;
  }, [subject, reload, stop]);
  return { ...known, reload, refresh, replace };
}
