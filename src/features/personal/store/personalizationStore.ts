import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';
import type { ListViews } from './listView.ts';
import { createTodoActions, firstTodoState, type TodoState } from './todoActions.ts';

interface PersonalizationState extends TodoState {
  suggestions: Partial<Record<string, Suggestion>>;
  suggestionViews: ListViews;
  /** What is just being accepted or dismissed. */
  busySuggestionIds: string[];
}

/** The name of a list of suggestions. */
export const suggestionViewKey = (kind?: SuggestionKind, momentId?: number): string =>
  `${kind ?? 'all'}${momentId ? `:moment-${momentId}` : ''}`;

/** What the service suggests to the user, and what the user wants to get done. */
export const usePersonalizationStore = createSessionStore(
  (): PersonalizationState => ({
    suggestions: {},
    suggestionViews: {},
    busySuggestionIds: [],
    ...firstTodoState(),
  }),
  (set, get) => ({
    ...createTodoActions(set, get),
    loadSuggestions: (
      _kind?: SuggestionKind,
      _options?: { momentId?: number; limit?: number; reset?: boolean },
    ) => Promise.resolve(),
    startSuggestionEvents: () => undefined,
    stopSuggestionEvents: () => undefined,
  }),
);
