import { useEffect, useMemo } from 'react';
import { createStore, useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { type Loading, loadInto } from '#base/loading.ts';
import { useLatest } from '#ui/environment/useLatest.ts';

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
/** Loads a value. Gets the previous value, so that it can continue from there. */
type Load<Value> = (signal: AbortSignal, before?: Value) => Promise<Value>;

/** Loads and changes one value. Each load or change aborts the load before it. */
function createLoader<Value>(load: Load<Value>, isWanted: boolean) {
  const state = createStore<Loading & { value?: Value }>(() => ({ loading: isWanted }));
  const current = state.getState;
  let running: AbortController | undefined;

  /** Aborts the running load. The returned `show` changes the state until `begin` is called again. */
  function begin() {
    running?.abort();
    running = new AbortController();
    const { signal } = running;
    const show = (step: Partial<Loading & { value: Value }>) => {
      if (!signal.aborted) state.setState(step);
    };
    return { signal, show };
  }
  function reload(): Promise<void> {
    const { signal, show } = begin();
    return loadInto(show, async () => ({ value: await load(signal, current().value) }));
  }
  async function refresh(): Promise<void> {
    const { value: loaded } = current();
    if (loaded === undefined) return reload();
    const { signal, show } = begin();
    const value = await load(signal, loaded).catch(() => undefined);
    show(value === undefined ? { loading: false } : { value, loading: false, error: undefined });
  }
  const replace = (value: Value) => begin().show({ value, loading: false, error: undefined });
  function change(step: (value: Value) => Value): void {
    const { value } = current();
    if (value === undefined) void reload();
    else replace(step(value));
  }
  return {
    state,
    stop: () => running?.abort(),
    actions: { current, reload, refresh, replace, change },
  };
}

/**
 * Loads the value that a component shows, and loads it again for each new `subject`. If the subject is undefined,
 * nothing is loaded.
 */
export function useLoaded<Value>(subject: Subject, load: Load<Value>): Changeable<Value> {
  const latestLoad = useLatest(load);
  // Each subject has its own loader, so that a late response for an earlier subject changes nothing here.
  const { state, stop, actions } = useMemo(
    () =>
      createLoader<Value>(
        (signal, before) => latestLoad.current(signal, before),
        subject !== undefined,
      ),
    [subject, latestLoad],
  );
  useEffect(() => {
    if (subject !== undefined) void actions.reload();
    return stop;
  }, [subject, actions, stop]);
  // The first load writes `loading: true` once more, which must not render the component again.
  const loaded = useStore(
    state,
    useShallow((current) => current),
  );
  return { ...loaded, ...actions };
}
