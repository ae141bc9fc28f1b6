import { useCallback, useEffect, useState } from 'react';
import { emptyView } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { suggestionViewKey } from '../store/suggestionViews.ts';
import type { SuggestionKind } from './suggestion.ts';

export const suggestionTabs = [
  'profile_relation',
  'user_hotword',
] as const satisfies SuggestionKind[];
type SuggestionTab = (typeof suggestionTabs)[number];

/** Returns the selected tab. The page opens with people, or with hotwords if the service suggests only hotwords. */
function useTab() {
  const [people, words] = suggestionTabs;
  const [chosen, choose] = useState<SuggestionTab>();
  const { suggestionViews, loadSuggestions } = usePersonalizationStore();
  const { [people]: peopleView = emptyView, [words]: wordsView = emptyView } = suggestionViews;
  const isLoaded = ({ loaded, loading, error }: typeof emptyView) =>
    loaded && !loading && error === undefined;

  const hasNoPeople = isLoaded(peopleView) && peopleView.ids.length === 0;
  const wantsWords = chosen === undefined && hasNoPeople;
  useEffect(() => {
    if (wantsWords) void loadSuggestions(words);
  }, [wantsWords, words, loadSuggestions]);

  // Choose the first tab only once, so that suggestions that arrive later don't switch the tab while the user reads.
  if (chosen === undefined && isLoaded(peopleView)) {
    if (!hasNoPeople) choose(people);
    else if (isLoaded(wordsView)) choose(wordsView.ids.length > 0 ? words : people);
  }
  return [chosen ?? people, choose] as const;
}

/** Returns the content of the suggestions page and the functions that it needs. */
export function useSuggestionsWorkspace() {
  const { suggestions, suggestionViews, loadSuggestions, loadMoreSuggestions } =
    usePersonalizationStore();
  const [kind, chooseKind] = useTab();
  useEffect(() => void loadSuggestions(kind), [kind, loadSuggestions]);

  const view = suggestionViews[suggestionViewKey(kind)] ?? emptyView;
  const items = view.ids.flatMap((id) => suggestions[id] ?? []);
  return {
    kind,
    chooseKind,
    view,
    hotwords: items.filter(({ hotword }) => hotword),
    others: items.filter(({ hotword }) => !hotword),
    loadMore: useCallback(() => loadMoreSuggestions(kind), [kind, loadMoreSuggestions]),
    retry: useCallback(() => loadSuggestions(kind, { reset: true }), [kind, loadSuggestions]),
  };
}
