import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { type Loading, loadInto } from '#base/loading.ts';

export interface Loaded<Value> extends Loading {
  /** Undefined until the value has loaded. */
  value?: Value;
  /** Loads the value again. The promise resolves when loading has ended, even after a failure. */
  reload: () => Promise<void>;
  /** Sets the value after the user has changed it. */
  replace: (value: Value) => void;
}

interface Changeable<Value> extends Loaded<Value> {
  /** Returns the latest state, even if the component hasn't rendered with this state yet. */
  current: () => Loading & { value?: Value };
  /** Loads the value again in the background. If this fails, the old value stays, and no error is shown. */
  refresh: () => Promise<void>;
  /**
   * Applies a change that the user has made. If the value hasn't loaded yet, loads the value instead, which already
   * contains the change.
   */
  change: (step: (value: Value) => Value) => void;
}

export type Subject = string | number | undefined;

/**
 * Loads the value that a component shows, and loads it again for each new `subject`. If the subject is undefined,
 * nothing is loaded. `load` gets the previous value, so that it can continue from there.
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
  /**
   * Each subject has its own state, so that a late response for an earlier subject doesn't change the current value.
   */
  const { current, begin, stop } = useMemo(() => {
    let loading: AbortController | undefined;
    let now: typeof known = { subject, loading: subject !== undefined };
    const current = () => now;
    return {
      current,
      /** Aborts the running load. The returned `show` changes the state until `begin` is called again. */
      begin() {
        loading?.abort();
        loading = new AbortController();
        const { signal } = loading;
        const show = (step: { value?: Value } & Partial<Loading>) => {
          // If the user has left the subject and returned, there is a new state, so ignore the response for the old
          // one.
          if (signal.aborted || newest.current !== current) return;
          // Update `now` immediately, because another load may begin before React renders.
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
