import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { Suggestion, SuggestionKind } from './suggestion.ts';

interface SuggestionView {
  /** In the order in which they are shown. */
  ids: string[];
  loading: boolean;
  loaded?: boolean;
  /** Why the last load failed. */
  error?: unknown;
}

interface PersonalizationState {
  suggestions: Partial<Record<string, Suggestion>>;
  suggestionViews: Partial<Record<string, SuggestionView>>;
  /** What is just being accepted or dismissed. */
  busySuggestionIds: string[];
}

/** The name of a list of suggestions. */
export const suggestionViewKey = (kind?: SuggestionKind, momentId?: number): string =>
  `${kind ?? 'all'}${momentId ? `:moment-${momentId}` : ''}`;

/** What the service suggests to the user. */
export const usePersonalizationStore = createSessionStore(
  (): PersonalizationState => ({ suggestions: {}, suggestionViews: {}, busySuggestionIds: [] }),
  () => ({
    loadSuggestions: (
      _kind?: SuggestionKind,
      _options?: { momentId?: number; limit?: number; reset?: boolean },
    ) => Promise.resolve(),
    startSuggestionEvents: () => undefined,
    stopSuggestionEvents: () => undefined,
  }),
);
