import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { type Loading, loadInto } from '#base/loading.ts';

export interface Loaded<Value> extends Loading {
  /** Absent until it has been loaded. */
  value?: Value;
  /** Settles with the load, whether it succeeds or not. */
  reload: () => Promise<void>;
  /** Takes over what the user has changed. */
  replace: (value: Value) => void;
}

interface Changeable<Value> extends Loaded<Value> {
  /** What is there now, ahead of what is drawn. */
  current: () => Loading & { value?: Value };
  /** Loads again unasked: what is there stays as it is where that fails. */
  refresh: () => Promise<void>;
  /** Takes over one change that the user has made. What is not there yet is loaded with it. */
  change: (step: (value: Value) => Value) => void;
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
): Changeable<Value> {
  const unloaded = { subject, loading: subject !== undefined };
  const [known, setKnown] = useState<{ subject: Subject; value?: Value } & Loading>(unloaded);
  if (known.subject !== subject) setKnown(unloaded);
  const latestLoad = useLatest(load);

  const newest = useRef<() => unknown>(undefined);
  /** Each subject has its own: whoever comes late for an earlier one changes nothing of this one. */
  const { current, begin, stop } = useMemo(() => {
    let loading: AbortController | undefined;
    let now: typeof known = { subject, loading: subject !== undefined };
    const current = () => now;
    return {
      current,
      /** Returns what changes the state until somebody else begins to. */
      begin() {
        loading?.abort();
        loading = new AbortController();
        const { signal } = loading;
        const show = (step: { value?: Value } & Partial<Loading>) => {
          // The user may have left the subject and come back to it.
          if (signal.aborted || newest.current !== current) return;
          // Asked now: what was taken over counts, though a new load begins before it is drawn.
          const next = { ...now, ...step };
          now = next;
          setKnown((before) => (before.subject === subject ? next : before));
        };
        return { signal, show };
      },
      stop: () => loading?.abort(),
    };
  }, [subject]);
  useLayoutEffect(() => void (newest.current = current), [current]);
  const reload = useCallback(() => {
    const { signal, show } = begin();
    return loadInto(show, async () => ({
      value: await latestLoad.current(signal, current().value),
    }));
  }, [begin, current, latestLoad]);
  const refresh = useCallback(async () => {
    const { value: known } = current();
    if (known === undefined) return reload();
    const { signal, show } = begin();
    const value = await latestLoad.current(signal, known).catch(() => undefined);
    show(value === undefined ? { loading: false } : { value, loading: false, error: undefined });
  }, [begin, current, latestLoad, reload]);
  const replace = useCallback(
    (value: Value) => begin().show({ value, loading: false, error: undefined }),
    [begin],
  );
  const change = useCallback(
    (step: (value: Value) => Value) => {
      const { value } = current();
      if (value === undefined) void reload();
      else replace(step(value));
    },
    [current, reload, replace],
  );

  useEffect(() => {
    if (subject !== undefined) void reload();
    return stop;
  }, [subject, reload, stop]);
  return { ...known, current, reload, refresh, replace, change };
}
