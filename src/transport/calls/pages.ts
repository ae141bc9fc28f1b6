import { invalidReply, requirePart } from './replyChecks.ts';

/** One page of a list. The token is empty on the last page. */
export interface CursorPage<Item> {
  items: Item[];
  next_page_token: string;
}

/** Creates a page from the items and the page info of a response. */
export const toCursorPage = <Item>(
  items: Item[],
  pageInfo?: { nextPageToken: string },
): CursorPage<Item> => ({ items, next_page_token: pageInfo?.nextPageToken ?? '' });

/** Creates a page from a response with `hasMore`. If `hasMore` is false, the page token in the response is ignored. */
export const toCountedPage = <Item>(
  items: Item[],
  pageInfo?: { nextPageToken: string; hasMore: boolean },
): CursorPage<Item> => ({
  items,
  next_page_token: pageInfo?.hasMore
    ? requirePart(pageInfo.nextPageToken, 'page_info.next_page_token')
    : '',
});

type ReadPage<Item> = (token?: string) => Promise<CursorPage<Item>>;

interface ReadPages<Item> {
  items: Item[];
  /** Empty after the last page. */
  nextToken: string;
  pages: number;
}

/** Loads page after page until `isEnough` returns true or the list ends. */
export async function collectUntil<Item>(
  readPage: ReadPage<Item>,
  isEnough: (items: Item[], pages: number) => boolean,
): Promise<ReadPages<Item>> {
  const items: Item[] = [];
  const readTokens = new Set<string>();
  let nextToken = '';
  let pages = 0;
  do {
    readTokens.add(nextToken);
    const page = await readPage(nextToken || undefined);
    items.push(...page.items);
    // If the service returns a former token again, end the list. Otherwise it would load forever.
    nextToken = readTokens.has(page.next_page_token) ? '' : page.next_page_token;
    pages += 1;
  } while (nextToken && !isEnough(items, pages));
  return { items, nextToken, pages };
}

/** Loads at most `maxPages` pages. */
export const collectPages = <Item>(
  readPage: ReadPage<Item>,
  maxPages: number,
): Promise<ReadPages<Item>> => collectUntil(readPage, (_, pages) => pages >= maxPages);

/** Loads the whole list. Fails if one of the pages fails. */
export const collectAllPages = async <Item>(readPage: ReadPage<Item>): Promise<Item[]> =>
  (await collectPages(readPage, Infinity)).items;

/**
 * Returns a `readPage` that throws if the service repeats a page token. Use it where an incomplete list would be
 * mistaken for the whole list.
 */
export function withCursorCheck<Item>(readPage: ReadPage<Item>): ReadPage<Item> {
  const earlierTokens = new Set<string>();
  return async (token) => {
    const page = await readPage(token);
    const next = page.next_page_token;
    if (next && earlierTokens.has(next)) throw invalidReply('page cursor did not advance');
    earlierTokens.add(next);
    return page;
  };
}
