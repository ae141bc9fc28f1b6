import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import {
  loadFirstPage,
  loadNextPage,
  refreshList,
  viewAccess,
} from '#transport/calls/pagedList.ts';
import type { MomentWarning } from '#transport/failures/errorDetail.ts';
import { recordSuggestionDwell } from '#transport/telemetry/behaviorAnalytics.ts';
import { suggestionActionsApi } from '../suggestions/actions/api.ts';
import { suggestionsApi } from '../suggestions/api.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';
import {
  type Acceptance,
  createAcceptance,
  isClosed,
  type OverridesById,
  updateAfterAcceptance,
} from './acceptance.ts';
import { createSuggestionFollower } from './suggestionFollower.ts';
import {
  type HotwordSource,
  type ListedSuggestions,
  suggestionViewKey,
  withNewSuggestions,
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
  /**
   * Ids of suggestions that were accepted, dismissed or removed by the service. An outdated response must not add them
   * to the lists again.
   */
  const removedIds = new Set<string>();
  const isRemoved = (id: string) => removedIds.has(id);
  /** The time at which each suggestion was first loaded, in milliseconds since the epoch. */
  const firstLoadedAt = new Map<string, number>();
  const requestAcceptance = createAcceptance(session, (id) => get().suggestions[id]);

  function remove(ids: Iterable<string>): void {
    for (const id of ids) removedIds.add(id);
    set((state) => withoutSuggestions(state, removedIds));
  }

  /** Loads new and changed suggestions, and puts them first in their lists. */
  async function loadChanged(changedIds: readonly string[]): Promise<void> {
    const openIds = [...new Set(changedIds)].filter((id) => !isRemoved(id));
    const pages = await Promise.all(
      splitIntoChunks(openIds, idsAtOnce).map((ids) =>
        suggestionsApi.listSuggestions({ suggestion_ids: ids }),
      ),
    );
    const items = pages.flatMap((page) => page.items).filter((item) => !isRemoved(idOf(item)));
    if (items.length > 0) set((state) => withNewSuggestions(state, items));
  }

  const follower = createSuggestionFollower(async ({ suggestionIds, removedSuggestionIds }) => {
    if (removedSuggestionIds.length > 0) remove(removedSuggestionIds);
    await loadChanged(suggestionIds);
  }, session);

  const listOf = (
    kind: SuggestionKind | undefined,
    { momentId, hotwordSource, limit }: SuggestionFilter,
  ) => ({
    ...viewAccess(
      suggestionViewKey(kind, momentId, hotwordSource),
      () => get().suggestionViews,
      (change) => set(({ suggestionViews }) => ({ suggestionViews: change(suggestionViews) })),
    ),
    async readPage(token?: string) {
      // Start listening first. Otherwise, a change that happens while the list is being loaded would be missed.
      await follower.start();
      const filter = { kind, moment_id: momentId, hotword_source: hotwordSource };
      return suggestionsApi.listSuggestions({ ...filter, limit, page_token: token });
    },
    idOf,
    storeItems: (items: Suggestion[]) =>
      set(({ suggestions }) => ({ suggestions: withSuggestions(suggestions, items) })),
    watchChanges: () => isRemoved,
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
    const since = firstLoadedAt.get(id);
    if (since !== undefined) recordSuggestionDwell(id, disposition, Date.now() - since);
    firstLoadedAt.delete(id);
  }

  const isBusy = (suggestion: Suggestion) => get().busySuggestionIds.includes(idOf(suggestion));

  async function accept(
    chosen: readonly Suggestion[],
    overrides: OverridesById,
  ): Promise<Acceptance> {
    const acceptance = await requestAcceptance(chosen, overrides);
    const { accepted, skipped } = acceptance;
    const closed = chosen.filter((suggestion) => isClosed(acceptance, suggestion));
    for (const id of closed.map(idOf)) {
      removedIds.add(id);
      recordDwell(id, 'accepted');
    }
    set((state) =>
      accepted.reduce(
        (now, { todo }) => (todo ? { ...now, ...withTodo(now, todo) } : now),
        withoutSuggestions(state, removedIds),
      ),
    );
    // An earlier request may have accepted some of these suggestions although its response was lost. So pass the kinds
    // of all closed suggestions.
    updateAfterAcceptance(
      accepted,
      closed.map(({ kind }) => kind),
    );
    // Load the current version of outdated suggestions, so that the user sees it and can try again.
    const outdatedIds = Object.keys(skipped).filter((id) => skipped[id] === 'stale_etag');
    loadChanged(outdatedIds).catch(() => {});
    return acceptance;
  }

  return {
    startSuggestionEvents: (): void => void follower.start(),
    stopSuggestionEvents: follower.stop,

    async loadSuggestions(
      kind?: SuggestionKind,
      { reset, ...filter }: SuggestionFilter & { reset?: boolean } = {},
    ): Promise<void> {
      const list = listOf(kind, filter);
      function storeItems(items: Suggestion[]): void {
        list.storeItems(items);
        for (const id of items.map(idOf))
          firstLoadedAt.set(id, firstLoadedAt.get(id) ?? Date.now());
      }
      await loadFirstPage({ ...list, storeItems }, reset);
    },

    loadMoreSuggestions: (kind?: SuggestionKind, filter: SuggestionFilter = {}): Promise<void> =>
      loadNextPage(listOf(kind, filter)),

    /** Loads a list again to find new suggestions. The old ones stay visible until then. */
    reloadSuggestions: (kind?: SuggestionKind, filter: SuggestionFilter = {}): Promise<void> =>
      refreshList(listOf(kind, filter)),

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
        const openSuggestions = suggestions.filter((each) => !isRemoved(idOf(each)));
        set((state) => ({
          ...withRefreshed(state, openSuggestions, kinds),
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
