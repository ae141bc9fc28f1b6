import { emptyView, type ListViews, mapViewIds, unique } from '#transport/calls/pagedList.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';

export type HotwordSource = NonNullable<Suggestion['hotword']>['sources'][number];

export interface ListedSuggestions {
  suggestions: Partial<Record<string, Suggestion>>;
  /** The lists of suggestions, by `suggestionViewKey`. */
  suggestionViews: ListViews;
}

/** Returns the key of a list of suggestions. Without arguments, this is the list of all suggestions. */
export function suggestionViewKey(
  kind?: SuggestionKind,
  momentId?: number | string,
  hotwordSource?: HotwordSource,
): string {
  const name = kind ?? 'all';
  if (momentId) return `${name}:moment-${momentId}`;
  return hotwordSource ? `${name}:source-${hotwordSource}` : name;
}

/** Whether a list is limited to the suggestions of a moment, or to the hotwords from one source. */
const isLimitedView = (key: string): boolean => key.includes(':');

/**
 * Returns the keys of all lists to which a new suggestion is added without a reload. The list of a moment gets only new
 * people in this way, and all other suggestions when it is reloaded after the processing.
 */
function viewKeysOf({ kind, hotword, evidence }: Suggestion): string[] {
  const source = kind === 'user_hotword' ? hotword?.sources[0] : undefined;
  const moments =
    kind === 'profile_relation'
      ? evidence.filter((each) => each.source === 'vorlane_moment' && each.external_id)
      : [];
  return [
    suggestionViewKey(),
    suggestionViewKey(kind),
    ...(source ? [suggestionViewKey(kind, undefined, source)] : []),
    ...moments.flatMap(({ external_id: id }) => [
      suggestionViewKey(undefined, id),
      suggestionViewKey(kind, id),
    ]),
  ];
}

const byId = (items: readonly Suggestion[]) =>
  Object.fromEntries(items.map((item) => [item.suggestion_id, item]));

export const withSuggestions = (
  loaded: ListedSuggestions['suggestions'],
  items: readonly Suggestion[],
): ListedSuggestions['suggestions'] => ({ ...loaded, ...byId(items) });

/** Puts new and changed suggestions first in the lists that they belong to. */
export function withNewSuggestions(
  { suggestions, suggestionViews }: ListedSuggestions,
  items: readonly Suggestion[],
): ListedSuggestions {
  const newestFirst = items.toReversed();
  const views = mapViewIds(suggestionViews, (ids, key, { loaded, loading }) => {
    if (!loaded && !loading) return ids;
    const newItems = newestFirst.filter((item) => viewKeysOf(item).includes(key));
    return unique([...newItems.map(({ suggestion_id }) => suggestion_id), ...ids]);
  });
  return { suggestions: withSuggestions(suggestions, items), suggestionViews: views };
}

export function withoutSuggestions<State extends ListedSuggestions>(
  state: State,
  removedIds: ReadonlySet<string>,
): State {
  const suggestions = Object.fromEntries(
    Object.entries(state.suggestions).filter(([id]) => !removedIds.has(id)),
  );
  const suggestionViews = mapViewIds(state.suggestionViews, (ids) =>
    ids.filter((id) => !removedIds.has(id)),
  );
  return { ...state, suggestions, suggestionViews };
}

/**
 * Replaces the lists of the given kinds, or of all kinds if `kinds` is empty, and the list of all suggestions. Lists
 * that are limited to a moment or a source stay as they are.
 */
export function withRefreshed(
  { suggestions, suggestionViews }: ListedSuggestions,
  items: readonly Suggestion[],
  kinds: readonly SuggestionKind[],
): ListedSuggestions {
  const all = suggestionViewKey();
  const isRefreshed = (key: string) =>
    key === all ||
    (!isLimitedView(key) && (kinds.length === 0 || kinds.includes(key as SuggestionKind)));
  const refreshed = (key: string, view = emptyView) => ({
    ...view,
    ids: items.filter(({ kind }) => key === all || key === kind).map((item) => item.suggestion_id),
    nextPageToken: '',
    loaded: true,
    error: undefined,
  });
  const views = { ...suggestionViews };
  for (const key of Object.keys(views).filter(isRefreshed)) views[key] = refreshed(key, views[key]);
  if (kinds.length === 0) views[all] ??= refreshed(all);
  return { suggestions: withSuggestions(suggestions, items), suggestionViews: views };
}
