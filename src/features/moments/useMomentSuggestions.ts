import { useEffect, useMemo } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { suggestionViewKey } from '#features/personal/store/suggestionViews.ts';
import { isUnderWay } from '#models/moments/moment.ts';
import { emptyView } from '#transport/calls/pagedList.ts';
import { useMomentStore } from './momentStore.ts';
import { knownMoment, type MomentState } from './store/state.ts';

/** The maximum number of suggestions for a moment. */
const limit = 100;

function isBeingProcessed(state: MomentState, momentId: number): boolean {
  const moment = knownMoment(state, momentId);
  return moment !== undefined && isUnderWay(moment);
}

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
      void loadSuggestions(undefined, { momentId, limit, reset });
    });
  }, [momentId, key, enabled]);
  useEffect(() => {
    if (!enabled || momentId <= 0) return undefined;
    return useMomentStore.subscribe((now, before) => {
      // The service creates most suggestions at the end of the processing.
      if (isBeingProcessed(before, momentId) && !isBeingProcessed(now, momentId))
        void usePersonalizationStore.getState().reloadSuggestions(undefined, { momentId, limit });
    });
  }, [momentId, enabled]);
  const suggestions = useMemo(() => view.ids.flatMap((id) => known[id] ?? []), [view.ids, known]);
  /** Whether the request has finished or failed. */
  const settled = !view.loading && (view.loaded || view.error !== undefined);
  return { suggestions, settled };
}
