import type { CursorPage } from '#transport/calls/pages.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import type { OwnWrites, WritesSeen } from './ownWrites.ts';
import type { ListCursor } from './state.ts';

/** The profile itself holds no more goals and people than this. */
const firstPageSize = 100;

interface Reading<Item> {
  list: {
    writes: OwnWrites<Item>;
    items: () => readonly Item[];
    change: (items: Item[]) => void;
  };
  readPage: (token?: string) => Promise<CursorPage<Item>>;
  tell: (cursor: ListCursor, loading: boolean) => void;
  /** How many items are wanted without being asked for. */
  wanted: number;
}

/** Reads what the profile leaves out of a list. A new profile makes the reading begin anew and go as far again. */
export function createListReader<Item>({ list, readPage, tell, ...reading }: Reading<Item>) {
  const { writes } = list;
  let { wanted } = reading;
  const startWith = (items: readonly Item[], seen: WritesSeen) => ({
    seen,
    read: new Map(items.map((item) => [writes.idOf(item), item])),
    asked: new Set(['']),
    cursor: { token: '', hasMore: items.length >= firstPageSize },
    done: undefined as Promise<void> | undefined,
  });
  let newest = startWith([], writes.see());

  const isWanting = ({ cursor, read }: typeof newest) => cursor.hasMore && read.size < wanted;

  /** What was not read again is gone, unless it stands behind all that was, or may still come. */
  function merged(): Item[] {
    const { seen, read, cursor } = newest;
    const held = list.items();
    const items = [...read.values()];
    if (isWanting(newest)) return writes.merge(seen, items, held, false);
    const reached = cursor.hasMore
      ? held.findLastIndex((item) => read.has(writes.idOf(item))) + 1
      : held.length;
    return [...writes.merge(seen, items, held.slice(0, reached), true), ...held.slice(reached)];
  }

  async function readPages(mine: typeof newest): Promise<void> {
    while (isWanting(mine)) {
      tell(mine.cursor, true);
      const { items, next_page_token: token } = await readPage(mine.cursor.token || undefined);
      if (newest !== mine) return;
      if (token && mine.asked.has(token)) throw invalidReply('profile cursor did not advance');
      // The list itself is newer than what the profile says of it.
      if (!mine.cursor.token) mine.read.clear();
      mine.asked.add(token);
      mine.cursor = { token, hasMore: Boolean(token) };
      for (const item of items) mine.read.set(writes.idOf(item), item);
      list.change(merged());
    }
  }

  /** Reads as far as was ever wanted. */
  function read(): Promise<void> {
    const mine = newest;
    mine.done ??= readPages(mine)
      .catch((failure: unknown) => {
        if (newest === mine) throw failure;
      })
      .finally(() => {
        mine.done = undefined;
        if (newest === mine) tell(mine.cursor, false);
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

    /** Puts the beginning of the list, as a new profile has it, over what is held. */
    begin(items: readonly Item[], seen: WritesSeen): Item[] {
      newest = startWith(items, seen);
      tell(newest.cursor, false);
      return merged();
    },
  };
}
