import type { CursorPage } from '#transport/calls/pages.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import type { OwnWrites, WritesSeen } from './ownWrites.ts';
import type { ListCursor } from './state.ts';

/** The maximum number of goals, and of people, in the response for a profile. */
const firstPageSize = 100;

interface Reading<Item> {
  list: {
    writes: OwnWrites<Item>;
    items: () => readonly Item[];
    change: (items: Item[]) => void;
  };
  readPage: (token?: string) => Promise<CursorPage<Item>>;
  onProgress: (cursor: ListCursor, loading: boolean) => void;
  /** The number of items to load at the beginning. `readMore` and `readAll` increase it. */
  wanted: number;
}

/** Loads goals or people page by page, because the response for the profile contains only the first 100. */
export function createListReader<Item>({ list, readPage, onProgress, ...reading }: Reading<Item>) {
  const { writes } = list;
  let { wanted } = reading;
  const startWith = (items: readonly Item[], seen: WritesSeen) => ({
    seen,
    read: new Map(items.map((item) => [writes.idOf(item), item])),
    tokens: new Set(['']),
    cursor: { token: '', hasMore: items.length >= firstPageSize },
    done: undefined as Promise<void> | undefined,
  });
  let newest = startWith([], writes.see());

  const isWanting = ({ cursor, read }: typeof newest) => cursor.hasMore && read.size < wanted;

  /** Returns the known items, updated with the pages that have been loaded. Items that no longer exist are removed. */
  function merged(): Item[] {
    const { seen, read, cursor } = newest;
    const shownItems = list.items();
    const items = [...read.values()];
    if (isWanting(newest)) return writes.merge(seen, items, shownItems, false);
    const reached = cursor.hasMore
      ? shownItems.findLastIndex((item) => read.has(writes.idOf(item))) + 1
      : shownItems.length;
    return [
      ...writes.merge(seen, items, shownItems.slice(0, reached), true),
      ...shownItems.slice(reached),
    ];
  }

  async function readPages(mine: typeof newest): Promise<void> {
    while (isWanting(mine)) {
      onProgress(mine.cursor, true);
      const { items, next_page_token: token } = await readPage(mine.cursor.token || undefined);
      if (newest !== mine) return;
      if (token && mine.tokens.has(token)) throw invalidReply('profile cursor did not advance');
      // The first page is newer than the items from the profile, so it replaces them.
      if (!mine.cursor.token) mine.read.clear();
      mine.tokens.add(token);
      mine.cursor = { token, hasMore: Boolean(token) };
      for (const item of items) mine.read.set(writes.idOf(item), item);
      list.change(merged());
    }
  }

  /** Loads pages until there are as many items as wanted. */
  function read(): Promise<void> {
    const mine = newest;
    mine.done ??= readPages(mine)
      .catch((failure: unknown) => {
        if (newest === mine) throw failure;
      })
      .finally(() => {
        mine.done = undefined;
        if (newest === mine) onProgress(mine.cursor, false);
      });
    return mine.done;
  }

  return {
    read,

    readMore(): Promise<void> {
      wanted = Math.max(wanted, newest.read.size + 1);
      return read();
    },

    readAll(): Promise<void> {
      wanted = Infinity;
      return read();
    },

    /** Starts again after the profile has been reloaded. `items` are the first items of the new profile. */
    begin(items: readonly Item[], seen: WritesSeen): Item[] {
      newest = startWith(items, seen);
      onProgress(newest.cursor, false);
      return merged();
    },
  };
}
