import type { IsChanged } from '#transport/calls/changeLog.ts';
import { type CursorPage, withCursorCheck } from '#transport/calls/pages.ts';
import type { ListCursor } from './state.ts';

/** The maximum number of goals, and of people, in the response for a profile. */
const firstPageSize = 100;

interface ReaderOptions<Item> {
  list: {
    idOf: (item: Item) => string;
    items: () => readonly Item[];
    setItems: (items: Item[]) => void;
  };
  readPage: (token?: string) => Promise<CursorPage<Item>>;
  onProgress: (cursor: ListCursor, loading: boolean) => void;
  /** The number of items to load at the beginning. `readMore` and `readAll` increase it. */
  wantedCount: number;
}

/** Loads goals or people page by page, because the response for the profile contains only the first 100. */
export function createListReader<Item>({
  list: { idOf, items: shownItems, setItems },
  readPage,
  onProgress,
  ...options
}: ReaderOptions<Item>) {
  let { wantedCount } = options;

  /** Begins to load the list from its first page. `items` are those of the profile. */
  const startPass = (items: readonly Item[], isChanged: IsChanged) => ({
    isChanged,
    readPage: withCursorCheck(readPage),
    loadedItems: new Map(items.map((item) => [idOf(item), item])),
    cursor: { token: '', hasMore: items.length >= firstPageSize },
    running: undefined as Promise<void> | undefined,
  });
  /** Replaced when the profile is loaded again. Responses to an earlier pass are ignored. */
  let latestPass = startPass([], () => false);

  const needsPage = ({ cursor, loadedItems }: typeof latestPass) =>
    cursor.hasMore && loadedItems.size < wantedCount;

  /** Returns the shown items, updated with those that the latest pass has loaded. */
  function updatedItems(): Item[] {
    const { isChanged, loadedItems, cursor } = latestPass;
    const shown = shownItems();
    // The loaded version of an item is outdated if the user has changed or deleted the item since.
    const isOwn = (item: Item) => isChanged(idOf(item));
    const loaded = [...loadedItems.values()].filter((item) => !isOwn(item));
    // Until all wanted pages are loaded, keep every shown item in its place.
    if (needsPage(latestPass))
      return [...new Map([...shown, ...loaded].map((item) => [idOf(item), item])).values()];
    // Now a shown item that is missing in the loaded pages no longer exists, unless a later page may contain it.
    const loadedLength = cursor.hasMore
      ? shown.findLastIndex((item) => loadedItems.has(idOf(item))) + 1
      : shown.length;
    return [...loaded, ...shown.slice(0, loadedLength).filter(isOwn), ...shown.slice(loadedLength)];
  }

  async function loadPages(pass: typeof latestPass): Promise<void> {
    while (needsPage(pass)) {
      onProgress(pass.cursor, true);
      const { items, next_page_token: token } = await pass.readPage(pass.cursor.token || undefined);
      if (latestPass !== pass) return;
      // The first page is newer than the items from the profile, so it replaces them.
      if (!pass.cursor.token) pass.loadedItems.clear();
      pass.cursor = { token, hasMore: Boolean(token) };
      for (const item of items) pass.loadedItems.set(idOf(item), item);
      setItems(updatedItems());
    }
  }

  /** Loads pages until there are as many items as wanted. */
  function read(): Promise<void> {
    const pass = latestPass;
    pass.running ??= loadPages(pass)
      .catch((failure: unknown) => {
        if (latestPass === pass) throw failure;
      })
      .finally(() => {
        pass.running = undefined;
        if (latestPass === pass) onProgress(pass.cursor, false);
      });
    return pass.running;
  }

  return {
    read,

    readMore(): Promise<void> {
      wantedCount = Math.max(wantedCount, latestPass.loadedItems.size + 1);
      return read();
    },

    readAll(): Promise<void> {
      wantedCount = Infinity;
      return read();
    },

    /**
     * Starts again after the profile has been reloaded. `items` are the first items of the new profile, and `isChanged`
     * tells which of them have been changed since the profile was requested. Returns the items to show.
     */
    begin(items: readonly Item[], isChanged: IsChanged): Item[] {
      latestPass = startPass(items, isChanged);
      onProgress(latestPass.cursor, false);
      return updatedItems();
    },
  };
}
