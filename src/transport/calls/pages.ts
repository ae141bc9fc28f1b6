import { invalidReply, requirePart } from './replyChecks.ts';

/** One answer of a list that is read page by page. The token is empty at the end. */
export interface CursorPage<Item> {
  items: Item[];
  next_page_token: string;
}

/** A page out of a reply and what the reply tells about the next one. */
export const toCursorPage = <Item>(
  items: Item[],
  pageInfo?: { nextPageToken: string },
): CursorPage<Item> => ({ items, next_page_token: pageInfo?.nextPageToken ?? '' });

/** A page of a list that says apart from the token whether it goes on: a token alone does not mean more. */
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
  /** Empty when nothing is left. */
  nextToken: string;
  pages: number;
}

/** Reads page after page until there is enough. */
export async function collectUntil<Item>(
  readPage: ReadPage<Item>,
  isEnough: (items: Item[], pages: number) => boolean,
): Promise<ReadPages<Item>> {
  const items: Item[] = [];
  const asked = new Set<string>();
  let nextToken = '';
  let pages = 0;
  do {
    asked.add(nextToken);
    const page = await readPage(nextToken || undefined);
    items.push(...page.items);
    // A service that repeats itself would never come to an end.
    nextToken = asked.has(page.next_page_token) ? '' : page.next_page_token;
    pages += 1;
  } while (nextToken && !isEnough(items, pages));
  return { items, nextToken, pages };
}

/** Reads at most so many pages. */
export const collectPages = <Item>(
  readPage: ReadPage<Item>,
  maxPages: number,
): Promise<ReadPages<Item>> => collectUntil(readPage, (_, pages) => pages >= maxPages);

/** Reads the whole list, as far as it goes on, and fails with the first page that fails. */
export const collectAllPages = async <Item>(readPage: ReadPage<Item>): Promise<Item[]> =>
  (await collectPages(readPage, Infinity)).items;

/** Has a list fail that leads back to a page read before, where a part of it must not pass for the whole. */
export function advancing<Item>(readPage: ReadPage<Item>): ReadPage<Item> {
  const given = new Set<string>();
  return async (token) => {
    const page = await readPage(token);
    const next = page.next_page_token;
    if (next && given.has(next)) throw invalidReply('page cursor did not advance');
    given.add(next);
    return page;
  };
}
