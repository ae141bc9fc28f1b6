import { useCallback } from 'react';
import type { Loading } from '#base/loading.ts';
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

type LoadedParts<Value> = Pick<LoadedList<never>, 'more' | 'hasLoadedMore'> & { list: Value };

/** Loads a list in parts. The first part is loaded at once, and again for each new `subject`. */
export function useLoadedList<Value extends List>(
  subject: Subject,
  /** Loads the part after `loadedPart`. Without it, loads the first part. */
  loadPart: (loadedPart?: Value) => Promise<Value>,
  idOf: (item: Value['items'][number]) => string | number,
): LoadedList<Value> {
  const loaded = useLoaded(subject, async (): Promise<LoadedParts<Value>> => ({
    list: await loadPart(),
    more: { loading: false },
    hasLoadedMore: false,
  }));
  const { loading, error, current, replace, reload, refresh, change } = loaded;

  async function loadMore(): Promise<void> {
    const { value: before, loading: isReloading } = current();
    if (!before || isReloading) return;
    /** This request. A reload or a later request replaces it, and then its response is ignored. */
    const more: Loading = { loading: true };
    const isLatestRequest = () => current().value?.more === more;
    // Setting the value aborts a running refresh. Otherwise, the refresh could remove the new part.
    replace({ ...before, more });
    try {
      let list: Value;
      let part: Value;
      do {
        ({ list } = current().value!);
        part = await loadPart(list);
        if (!isLatestRequest()) return;
        // If the user has removed items since the request, the next part begins at another item. So request it again.
      } while (current().value!.list !== list);
      // If the part contains a known item again, use the new version at the old position.
      const items = new Map([...list.items, ...part.items].map((item) => [idOf(item), item]));
      replace({
        list: { ...part, items: [...items.values()] },
        more: { loading: false },
        hasLoadedMore: true,
      });
    } catch (failure) {
      if (isLatestRequest())
        change((current) => ({ ...current, more: { loading: false, error: failure } }));
    }
  }

  return {
    loading,
    error,
    value: loaded.value?.list,
    more: loaded.value?.more ?? { loading: false },
    hasLoadedMore: loaded.value?.hasLoadedMore ?? false,
    loadMore,
    reload: useCallback(async () => {
      const { value } = current();
      // End a request for the next part first, because its response would abort this reload.
      if (value?.more.loading) replace({ ...value, more: { loading: false } });
      await reload();
    }, [current, replace, reload]),
    refresh: useCallback(async () => {
      // A refresh would remove the part that is being loaded.
      if (!current().value?.more.loading) await refresh();
    }, [current, refresh]),
    change: useCallback(
      (step) => change((current) => ({ ...current, list: step(current.list) })),
      [change],
    ),
  };
}
