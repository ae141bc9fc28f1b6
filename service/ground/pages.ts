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

/** The part of a list that follows the token of the part before. */
export function cursorPage<Item>(items: Item[], { pageToken, limit }: Wanted = {}, usual = 50) {
  const offset = Number(pageToken) || 0;
  const page = items.slice(offset, offset + (limit || usual));
  const end = offset + page.length;
  const hasMore = end < items.length;
  return { page, pageInfo: { hasMore, nextPageToken: hasMore ? String(end) : '' } };
}
