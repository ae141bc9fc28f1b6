import { type Loading, loadInto } from '#base/loading.ts';
import { withCursorCheck, type CursorPage } from './pages.ts';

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

interface ViewAccess {
  get: () => PagedList;
  change: (step: Partial<PagedList>) => void;
}

/** Returns functions that read and change one list, even if the list doesn't exist yet. */
export const viewAccess = (
  key: string,
  views: () => ListViews,
  setViews: (change: (views: ListViews) => ListViews) => void,
): ViewAccess => ({
  get: () => views()[key] ?? emptyView,
  change: (step) => setViews((now) => ({ ...now, [key]: { ...(now[key] ?? emptyView), ...step } })),
});

interface PageLoad<Item> extends ViewAccess {
  read: (token?: string) => Promise<CursorPage<Item>>;
  /** Stores the items, and returns the ids of those that belong to the list. */
  keep: (items: Item[]) => string[];
  /** Whether the user has changed the item since the load began. */
  isChanged?: (id: string) => boolean;
}

/** Loads a part of a list. If a refresh is requested meanwhile, refreshes the list afterwards. */
async function loadPart<Item>(
  list: PageLoad<Item>,
  load: () => Promise<Partial<PagedList>>,
): Promise<void> {
  list.change({ needsRefresh: false });
  await loadInto(list.change, load);
  if (list.get().needsRefresh) await refreshList(list);
}

/** Loads the first page, unless it is already loaded or loading. */
export async function loadFirstPage<Item>(list: PageLoad<Item>, reset = false): Promise<void> {
  const { get, change, read, keep } = list;
  if (get().loading || (get().loaded && !reset)) return;
  if (reset) change(emptyView);
  await loadPart(list, async () => {
    const page = await read();
    const listed = keep(page.items);
    // Items that were added while the page was loading may be newer than the page, so they stay at the top.
    const ids = unique([...get().ids, ...listed]);
    return { ids, nextPageToken: page.next_page_token, loaded: true };
  });
}

/** Loads a list again up to its current length, so that a user who has scrolled down keeps their place. */
export async function readAgain<Item>({ get, read, keep }: PageLoad<Item>) {
  const count = get().ids.length;
  const readPage = withCursorCheck(read);
  const ids: string[] = [];
  let nextPageToken = '';
  do {
    const page = await readPage(nextPageToken || undefined);
    ids.push(...keep(page.items));
    nextPageToken = page.next_page_token;
  } while (nextPageToken && ids.length < count);
  return { ids: unique(ids), nextPageToken };
}

/**
 * Loads a list again to find changes. The old list stays visible while the new one loads, and is kept after an error.
 */
export async function refreshList<Item>(list: PageLoad<Item>): Promise<void> {
  const { get, change, isChanged = () => false } = list;
  const { loading, loaded, ids: before } = get();
  if (loading) change({ needsRefresh: true });
  if (loading || !loaded) return;
  change({ loading: true, needsRefresh: false });
  try {
    const { ids: listed, nextPageToken } = await readAgain(list);
    const newer = get().ids.filter((id) => isChanged(id) || !before.includes(id));
    const ids = unique([...newer, ...listed.filter((id) => !isChanged(id))]);
    change({ ids, nextPageToken, error: undefined });
  } catch {
    // Ignore the error: the next refresh may succeed.
  }
  change({ loading: false });
  if (get().needsRefresh) await refreshList(list);
}

export async function loadNextPage<Item>(list: PageLoad<Item>): Promise<void> {
  const { get, read, keep } = list;
  const { loading, nextPageToken: token } = get();
  if (loading || !token) return;
  await loadPart(list, async () => {
    const page = await read(token);
    const added = keep(page.items);
    return {
      // Read the ids again, because items may have been added or removed while the page was loading.
      ids: unique([...get().ids, ...added]),
      // If the service returns the same token again, end the list. Otherwise it would load forever.
      nextPageToken: page.next_page_token === token ? '' : page.next_page_token,
      loaded: true,
    };
  });
}
