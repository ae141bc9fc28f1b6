import { yieldRegularly } from './patience.ts';

interface Wanted {
  limit?: number;
  offset?: number;
  pageToken?: string;
}

/** The part of a list that was asked for by its place, with what the client is told about it. */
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
 * The part of a list that follows the part before, whose token says where it ended and how long the list was. Where items
 * have gone meanwhile, some come twice rather than never.
 */
export function cursorPage<Item>(items: Item[], { pageToken, limit }: Wanted = {}, usual = 50) {
  const [last = 0, length = 0] = (pageToken || '0').split('-').map(Number);
  const gone = Math.max(0, length - items.length);
  const offset = Math.max(0, last - gone);
  const page = items.slice(offset, offset + (limit || usual));
  const end = offset + page.length;
  const hasMore = end < items.length;
  return { page, pageInfo: { hasMore, nextPageToken: hasMore ? `${end}-${items.length}` : '' } };
}

/**
 * The same for a long list, of which only as much is looked at as is shown. Looking gives nothing for an item that does not
 * belong to the list, and others have their turns meanwhile.
 */
export async function longPage<Item>(
  ids: string[],
  look: (id: string) => Item | undefined,
  { pageToken, limit }: Wanted = {},
) {
  const [last = 0, length = 0] = (pageToken || '0').split('-').map(Number);
  const nextTurn = yieldRegularly();
  const page: Item[] = [];
  let place = Math.max(0, last - Math.max(0, length - ids.length));
  for (; place < ids.length; place += 1) {
    const item = look(ids[place]!);
    if (item && page.length === (limit || 50)) break;
    if (item) page.push(item);
    await nextTurn();
  }
  const hasMore = place < ids.length;
  return { page, pageInfo: { hasMore, nextPageToken: hasMore ? `${place}-${ids.length}` : '' } };
}
