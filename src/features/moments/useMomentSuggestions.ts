import { useEffect, useMemo } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { emptyView } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { suggestionViewKey } from '#features/personal/store/suggestionViews.ts';

/** What the service suggests about a moment. */
export function useMomentSuggestions(momentId: number, enabled = true) {
  const key = suggestionViewKey(undefined, momentId);
  const view = usePersonalizationStore((store) => store.suggestionViews[key]) ?? emptyView;
  const known = usePersonalizationStore((store) => store.suggestions);
  useEffect(() => {
    if (!enabled || momentId <= 0) return undefined;
    // The moment itself is read first.
    return whenIdle(() => {
      const { suggestionViews, loadSuggestions } = usePersonalizationStore.getState();
      // Before the moment was processed there was nothing to suggest.
      const reset = suggestionViews[key]?.ids.length === 0;
      void loadSuggestions(undefined, { momentId, limit: 10, reset });
    });
  }, [momentId, key, enabled]);
  const suggestions = useMemo(() => view.ids.flatMap((id) => known[id] ?? []), [view.ids, known]);
  /** The service has answered, or could not be asked. */
  const settled = !view.loading && (view.loaded || view.error !== undefined);
  return { suggestions, settled };
}
