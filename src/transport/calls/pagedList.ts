import { type Loading, loadInto } from '#base/loading.ts';
import type { IsChanged } from './changeLog.ts';
import { type CursorPage, withCursorCheck } from './pages.ts';

/** A list that is loaded page by page. Several lists may contain the same items. */
export interface PagedList extends Loading {
  /** The ids in the order in which they are shown. */
  ids: string[];
  /** Empty after the last page. */
  nextPageToken: string;
  /** Whether the first page has been loaded. */
  loaded: boolean;
  /** Set when a refresh was requested during the running load, whose response may lack the latest changes. */
  needsRefresh?: boolean;
}

export type ListViews = Partial<Record<string, PagedList>>;

export const emptyView: PagedList = { ids: [], nextPageToken: '', loaded: false, loading: false };

export const unique = (ids: readonly string[]): string[] => [...new Set(ids)];

/** Changes the ids of every list. */
export const mapViewIds = (
  views: ListViews,
  change: (ids: string[], key: string, view: PagedList) => string[],
): ListViews =>
  Object.fromEntries(
    Object.entries(views).flatMap(([key, view]) =>
      view ? [[key, { ...view, ids: change(view.ids, key, view) }]] : [],
    ),
  );

/** Access to the state of one list. */
interface ListAccess {
  get: () => PagedList;
  change: (step: Partial<PagedList>) => void;
}

/** Returns functions that read and change one list, even if the list doesn't exist yet. */
export const viewAccess = (
  key: string,
  views: () => ListViews,
  setViews: (change: (views: ListViews) => ListViews) => void,
): ListAccess => ({
  get: () => views()[key] ?? emptyView,
  change: (step) => setViews((now) => ({ ...now, [key]: { ...(now[key] ?? emptyView), ...step } })),
});

/** A list, and how its pages are loaded and its items are stored. */
interface ListSource<Item> extends ListAccess {
  readPage: (token?: string) => Promise<CursorPage<Item>>;
  idOf: (item: Item) => string;
  storeItems: (items: Item[]) => void;
  /**
   * Called when a request begins. Returns a function that tells which items have been changed or deleted since. The
   * response is outdated for these items, so they stay as they are.
   */
  watchChanges: () => IsChanged;
}

/** Stores the items of a response, except outdated ones. Returns the ids of the stored items. */
function storeCurrent<Item>(
  { idOf, storeItems }: ListSource<Item>,
  items: readonly Item[],
  isChanged: IsChanged,
): string[] {
  const currentItems = items.filter((item) => !isChanged(idOf(item)));
  storeItems(currentItems);
  return currentItems.map(idOf);
}

/** Loads a page and appends it to the list. If a refresh is requested meanwhile, refreshes the list afterwards. */
async function appendPage<Item>(list: ListSource<Item>, token?: string): Promise<void> {
  const { get, change, readPage, watchChanges } = list;
  change({ needsRefresh: false });
  await loadInto(change, async () => {
    const isChanged = watchChanges();
    const { items, next_page_token } = await readPage(token);
    const loadedIds = storeCurrent(list, items, isChanged);
    return {
      // Read the list's ids only now, because items may have been added or removed while the page was loading.
      ids: unique([...get().ids, ...loadedIds]),
      // If the service returns the same token again, end the list. Otherwise it would load forever.
      nextPageToken: next_page_token === token ? '' : next_page_token,
      loaded: true,
    };
  });
  if (get().needsRefresh) await refreshList(list);
}

/** Loads the first page, unless it is already loaded or loading. With `reset`, loads a loaded list anew. */
export async function loadFirstPage<Item>(list: ListSource<Item>, reset = false): Promise<void> {
  const { loading, loaded } = list.get();
  if (loading || (loaded && !reset)) return;
  if (reset) list.change(emptyView);
  await appendPage(list);
}

export async function loadNextPage<Item>(list: ListSource<Item>): Promise<void> {
  const { loading, nextPageToken } = list.get();
  if (!loading && nextPageToken) await appendPage(list, nextPageToken);
}

/**
 * Loads a list again up to its current length, so that a user who has scrolled down keeps their place. Returns the new
 * ids and the token of the next page.
 */
export async function readAgain<Item>(list: ListSource<Item>) {
  const { ids: idsBefore } = list.get();
  const isChanged = list.watchChanges();
  const readPage = withCursorCheck(list.readPage);
  const loadedIds: string[] = [];
  let nextPageToken = '';
  do {
    const page = await readPage(nextPageToken || undefined);
    loadedIds.push(...storeCurrent(list, page.items, isChanged));
    nextPageToken = page.next_page_token;
  } while (nextPageToken && loadedIds.length < idsBefore.length);
  const newerIds = list.get().ids.filter((id) => isChanged(id) || !idsBefore.includes(id));
  // Check the loaded ids again, because an item may have been changed while a later page was loading.
  const ids = unique([...newerIds, ...loadedIds.filter((id) => !isChanged(id))]);
  return { ids, nextPageToken };
}

/**
 * Loads a list again to find changes. The old list stays visible while the new one loads, and is kept after an error.
 */
export async function refreshList<Item>(list: ListSource<Item>): Promise<void> {
  const { get, change } = list;
  const { loading, loaded } = get();
  if (loading) change({ needsRefresh: true });
  if (loading || !loaded) return;
  change({ loading: true, needsRefresh: false });
  try {
    change({ ...(await readAgain(list)), error: undefined });
  } catch {
    // Ignore the error: the next refresh may succeed.
  }
  change({ loading: false });
  if (get().needsRefresh) await refreshList(list);
}
