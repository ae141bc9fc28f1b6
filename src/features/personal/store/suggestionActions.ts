import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { MomentWarning } from '#transport/failures/errorDetail.ts';
import { recordSuggestionDwellLater } from '#transport/telemetry/laterAnalytics.ts';
import { suggestionActionsApi } from '../suggestions/actions/api.ts';
import { suggestionsApi } from '../suggestions/api.ts';
import type { SuggestionChange } from '../suggestions/events.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';
import {
  type Acceptance,
  createAcceptance,
  type OverridesById,
  updateAfterAcceptance,
} from './acceptance.ts';
import {
  loadFirstPage,
  loadNextPage,
  refreshList,
  viewAccess,
} from '#transport/calls/pagedList.ts';
import { createSuggestionFollower } from './suggestionFollower.ts';
import {
  type HotwordSource,
  type ListedSuggestions,
  suggestionViewKey,
  withNews,
  withoutSuggestions,
  withRefreshed,
  withSuggestions,
} from './suggestionViews.ts';
import { type TodoState, withTodo } from './todoActions.ts';

export interface SuggestionState extends ListedSuggestions {
  /** Ids of suggestions that are being accepted or dismissed. */
  busySuggestionIds: string[];
  refreshingSuggestions: boolean;
  /** The time at which the user last requested new suggestions. */
  suggestionsRefreshedAt?: string;
}

export const firstSuggestionState = (): SuggestionState => ({
  suggestions: {},
  suggestionViews: {},
  busySuggestionIds: [],
  refreshingSuggestions: false,
  suggestionsRefreshedAt: undefined,
});

interface SuggestionFilter {
  momentId?: number;
  hotwordSource?: HotwordSource;
  limit?: number;
}

/** The service's limit for the number of ids in one request. */
const idsAtOnce = 50;

const idOf = ({ suggestion_id }: { suggestion_id: string }): string => suggestion_id;

type State = SuggestionState & TodoState;
type Change = Partial<State> | ((state: State) => Partial<State>);

/** Creates the store's functions for suggestions. Accepting, dismissing and refreshing throw if the request fails. */
export function createSuggestionActions(
  set: (change: Change) => void,
  get: () => State,
  session: AbortSignal,
) {
  /** Ids of suggestions that were removed from the lists. Responses to older requests must not add them again. */
  const decidedIds = new Set<string>();
  /** The time at which each suggestion was first loaded, in milliseconds since the epoch. */
  const firstSeen = new Map<string, number>();
  const requestAcceptance = createAcceptance(session, (id) => get().suggestions[id]);
  const present = (items: Suggestion[]) => items.filter((item) => !decidedIds.has(idOf(item)));

  function remove(ids: Iterable<string>): void {
    for (const id of ids) decidedIds.add(id);
    set((state) => withoutSuggestions(state, decidedIds));
  }

  async function takeChange({
    suggestionIds,
    removedSuggestionIds,
  }: SuggestionChange): Promise<void> {
    if (removedSuggestionIds.length > 0) remove(removedSuggestionIds);
    const idsToAccept = [...new Set(suggestionIds)].filter((id) => !decidedIds.has(id));
    const pages = await Promise.all(
      splitIntoChunks(idsToAccept, idsAtOnce).map((ids) =>
        suggestionsApi.listSuggestions({ suggestion_ids: ids }),
      ),
    );
    const newItems = present(pages.flatMap(({ items }) => items));
    if (newItems.length > 0) set((state) => withNews(state, newItems));
  }

  const follower = createSuggestionFollower(takeChange, session);

  const pagesOf = (
    kind: SuggestionKind | undefined,
    { momentId, hotwordSource, limit }: SuggestionFilter,
  ) => ({
    ...viewAccess(
      suggestionViewKey(kind, momentId, hotwordSource),
      () => get().suggestionViews,
      (change) => set(({ suggestionViews }) => ({ suggestionViews: change(suggestionViews) })),
    ),
    async read(token?: string) {
      // Start listening first. Otherwise, a change that happens while the list is being loaded would be missed.
      await follower.start();
      const filter = { kind, moment_id: momentId, hotword_source: hotwordSource };
      return suggestionsApi.listSuggestions({ ...filter, limit, page_token: token });
    },
    keep(items: Suggestion[]) {
      const listed = present(items);
      set(({ suggestions }) => ({ suggestions: withSuggestions(suggestions, listed) }));
      return listed.map(idOf);
    },
  });

  async function whileBusy<Result>(
    ids: readonly string[],
    work: () => Promise<Result>,
  ): Promise<Result> {
    set(({ busySuggestionIds }) => ({ busySuggestionIds: [...busySuggestionIds, ...ids] }));
    try {
      return await work();
    } finally {
      set(({ busySuggestionIds: busy }) => ({
        busySuggestionIds: busy.filter((id) => !ids.includes(id)),
      }));
    }
  }

  function recordDwell(id: string, disposition: 'accepted' | 'dismissed'): void {
    const since = firstSeen.get(id);
    if (since !== undefined) void recordSuggestionDwellLater(id, disposition, Date.now() - since);
    firstSeen.delete(id);
  }

  const isBusy = (suggestion: Suggestion) => get().busySuggestionIds.includes(idOf(suggestion));

  async function accept(chosen: readonly Suggestion[], overrides: OverridesById) {
    const { accepted, skipped, settled } = await requestAcceptance(chosen, overrides);
    for (const id of settled) {
      decidedIds.add(id);
      recordDwell(id, 'accepted');
    }
    set((state) =>
      accepted.reduce(
        (now, { todo }) => (todo ? { ...now, ...withTodo(now, todo) } : now),
        withoutSuggestions(state, decidedIds),
      ),
    );
    updateAfterAcceptance(
      accepted,
      // An earlier request may have accepted some of these suggestions although its response was lost, so include them.
      chosen.filter((each) => settled.includes(idOf(each))).map(({ kind }) => kind),
    );
    // Load the current version of outdated suggestions, so that the user sees it and can try again.
    const stale = Object.keys(skipped).filter((id) => skipped[id] === 'stale_etag');
    if (stale.length > 0)
      takeChange({ suggestionIds: stale, removedSuggestionIds: [] }).catch(() => {});
    return { accepted, skipped };
  }

  return {
    startSuggestionEvents: (): void => void follower.start(),
    stopSuggestionEvents: follower.stop,

    async loadSuggestions(
      kind?: SuggestionKind,
      { reset, ...filter }: SuggestionFilter & { reset?: boolean } = {},
    ): Promise<void> {
      const pages = pagesOf(kind, filter);
      const storeItems = (items: Suggestion[]) => {
        const ids = pages.keep(items);
        for (const id of ids) firstSeen.set(id, firstSeen.get(id) ?? Date.now());
        return ids;
      };
      await loadFirstPage({ ...pages, keep: storeItems }, reset);
    },

    loadMoreSuggestions: (kind?: SuggestionKind, filter: SuggestionFilter = {}): Promise<void> =>
      loadNextPage(pagesOf(kind, filter)),

    /** Loads a list again to find new suggestions. The old ones stay visible until then. */
    reloadSuggestions: (kind?: SuggestionKind, filter: SuggestionFilter = {}): Promise<void> =>
      refreshList(pagesOf(kind, filter)),

    /**
     * Has the service look for new suggestions of the given kinds, or of all kinds if none are given. Returns the
     * warnings of the service.
     */
    async refreshSuggestions(kinds: readonly SuggestionKind[] = []): Promise<MomentWarning[]> {
      if (get().refreshingSuggestions) return [];
      set({ refreshingSuggestions: true });
      try {
        const { suggestions, refreshed_at, warnings } =
          await suggestionsApi.refreshSuggestions(kinds);
        set((state) => ({
          ...withRefreshed(state, present(suggestions), kinds),
          suggestionsRefreshedAt: refreshed_at ?? new Date().toISOString(),
        }));
        return warnings;
      } finally {
        set({ refreshingSuggestions: false });
      }
    },

    async acceptSuggestions(
      suggestions: readonly Suggestion[],
      overrides: OverridesById = {},
    ): Promise<Acceptance> {
      const chosen = suggestions.filter((each) => !isBusy(each));
      if (chosen.length === 0) return { accepted: [], skipped: {} };
      return whileBusy(chosen.map(idOf), () => accept(chosen, overrides));
    },

    async dismissSuggestion(suggestion: Suggestion): Promise<void> {
      if (isBusy(suggestion)) return;
      const id = idOf(suggestion);
      await whileBusy([id], async () => {
        await suggestionActionsApi.dismissSuggestions([id]);
        recordDwell(id, 'dismissed');
        remove([id]);
      });
    },
  };
}
