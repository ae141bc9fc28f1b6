import { useEffect, useMemo } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { emptyView } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { suggestionViewKey } from '#features/personal/store/suggestionViews.ts';

/** Returns the suggestions of the service for a moment. */
export function useMomentSuggestions(momentId: number, enabled = true) {
  const key = suggestionViewKey(undefined, momentId);
  const view = usePersonalizationStore((store) => store.suggestionViews[key]) ?? emptyView;
  const known = usePersonalizationStore((store) => store.suggestions);
  useEffect(() => {
    if (!enabled || momentId <= 0) return undefined;
    // Wait until the page is idle, so that the moment itself loads first.
    return whenIdle(() => {
      const { suggestionViews, loadSuggestions } = usePersonalizationStore.getState();
      // Load the suggestions again if there were none, because the service may have created some since.
      const reset = suggestionViews[key]?.ids.length === 0;
      void loadSuggestions(undefined, { momentId, limit: 10, reset });
    });
  }, [momentId, key, enabled]);
  const suggestions = useMemo(() => view.ids.flatMap((id) => known[id] ?? []), [view.ids, known]);
  /** Whether the request has finished or failed. */
  const settled = !view.loading && (view.loaded || view.error !== undefined);
  return { suggestions, settled };
}
