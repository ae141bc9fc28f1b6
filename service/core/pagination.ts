import { yieldRegularly } from './patience.ts';

interface Wanted {
  limit?: number;
  offset?: number;
  pageToken?: string;
}

/** Returns the part of a list that begins at `offset`, with its position and the length of the whole list. */
export function offsetPage<Item>(items: Item[], { offset = 0, limit = 0 }: Wanted = {}) {
  const page = items.slice(offset, offset + (limit || 50));
  const pageInfo = {
    filtered: items.length,
    total: items.length,
    offset,
    limit: limit || 50,
    count: page.length,
    hasMore: offset + page.length < items.length,
  };
  return { page, pageInfo };
}

/**
 * Returns the next page of a list. If items were deleted since the previous page, some items may be repeated, so that
 * none is skipped.
 */
export function cursorPage<Item>(items: Item[], { pageToken, limit }: Wanted = {}, usual = 50) {
  const [last = 0, length = 0] = (pageToken || '0').split('-').map(Number);
  const droppedCount = Math.max(0, length - items.length);
  const offset = Math.max(0, last - droppedCount);
  const page = items.slice(offset, offset + (limit || usual));
  const end = offset + page.length;
  const hasMore = end < items.length;
  return { page, pageInfo: { hasMore, nextPageToken: hasMore ? `${end}-${items.length}` : '' } };
}

/**
 * Returns a page of a long list, without blocking the service. `look` returns undefined for an id that doesn't belong
 * to the list.
 */
export async function longPage<Item>(
  ids: string[],
  look: (id: string) => Item | undefined,
  { pageToken, limit }: Wanted = {},
) {
  const [last = 0, length = 0] = (pageToken || '0').split('-').map(Number);
  const nextTurn = yieldRegularly();
  const page: Item[] = [];
  let index = Math.max(0, last - Math.max(0, length - ids.length));
  for (; index < ids.length; index += 1) {
    const item = look(ids[index]!);
    if (item && page.length === (limit || 50)) break;
    if (item) page.push(item);
    await nextTurn();
  }
  const hasMore = index < ids.length;
  return { page, pageInfo: { hasMore, nextPageToken: hasMore ? `${index}-${ids.length}` : '' } };
}
