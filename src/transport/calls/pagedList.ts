import { type Loading, loadInto } from '#base/loading.ts';
import { advancing, type CursorPage } from './pages.ts';

/** One of several lists of the same items, read page by page. */
export interface PagedList extends Loading {
  /** In the order in which they are shown. */
  ids: string[];
  /** Empty when nothing follows. */
  nextPageToken: string;
  /** Whether the first page has arrived. */
  loaded: boolean;
}

export type ListViews = Partial<Record<string, PagedList>>;

export const emptyView: PagedList = { ids: [], nextPageToken: '', loaded: false, loading: false };

export const unique = (ids: readonly string[]): string[] => [...new Set(ids)];

/** Changes the ids of every view. */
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

/** One view among all of its kind, whether it is there already or not. */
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
  /** Stores the items and returns the ids of those that are listed. */
  keep: (items: Item[]) => string[];
}

/** Reads the first page, unless it is there or on its way. */
export async function loadFirstPage<Item>(
  { get, change, read, keep }: PageLoad<Item>,
  reset = false,
): Promise<void> {
  if (get().loading || (get().loaded && !reset)) return;
  if (reset) change(emptyView);
  await loadInto(change, async () => {
    const page = await read();
    const listed = keep(page.items);
    // What arrived while the page was on its way may be newer than the page.
    const ids = unique([...get().ids, ...listed]);
    return { ids, nextPageToken: page.next_page_token, loaded: true };
  });
}

/** Reads a list anew, as far as it is there: who has read on is not put back to its beginning. */
export async function readAgain<Item>({ get, read, keep }: PageLoad<Item>) {
  const count = get().ids.length;
  const readPage = advancing(read);
  const ids: string[] = [];
  let nextPageToken = '';
  do {
    const page = await readPage(nextPageToken || undefined);
    ids.push(...keep(page.items));
    nextPageToken = page.next_page_token;
  } while (nextPageToken && ids.length < count);
  return { ids: unique(ids), nextPageToken };
}

interface Refresh<Item> extends PageLoad<Item> {
  /** Whether the user has changed it since the first page was asked for. */
  isChanged: (id: string) => boolean;
}

/** Looks whether a list has changed. What was there stays meanwhile, and when this fails. */
export async function refreshList<Item>(list: Refresh<Item>): Promise<void> {
  const { get, change, isChanged } = list;
  const { loading, loaded, ids: before } = get();
  if (loading || !loaded) return;
  change({ loading: true });
  try {
    const { ids: listed, nextPageToken } = await readAgain(list);
    const newer = get().ids.filter((id) => isChanged(id) || !before.includes(id));
    const ids = unique([...newer, ...listed.filter((id) => !isChanged(id))]);
    change({ ids, nextPageToken, error: undefined });
  } catch {
    // The next look may succeed.
  }
  change({ loading: false });
}

/** Reads the page after those that are there. */
export async function loadNextPage<Item>({
  get,
  change,
  read,
  keep,
}: PageLoad<Item>): Promise<void> {
  const { loading, nextPageToken: token } = get();
  if (loading || !token) return;
  await loadInto(change, async () => {
    const page = await read(token);
    const added = keep(page.items);
    return {
      // What came or went while the page was on its way counts too.
      ids: unique([...get().ids, ...added]),
      // A service that repeats itself would never come to an end.
      nextPageToken: page.next_page_token === token ? '' : page.next_page_token,
      loaded: true,
    };
  });
}
