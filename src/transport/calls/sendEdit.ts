import { isStaleEditError } from '#transport/failures/errors.ts';

interface Edit<Wanted, Item> {
  wanted: Wanted;
  /** Returns the request body for an item, with the version that the user saw. */
  bodyOf: (item: Wanted | Item) => unknown;
  send: (body: unknown) => Promise<Item>;
  read: () => Promise<Item>;
}

/**
 * Saves an item. A conflict counts as success if the item already has the wanted content, for example because an
 * earlier response was lost.
 */
export async function sendEdit<Wanted, Item>({
  wanted,
  bodyOf,
  send,
  read,
}: Edit<Wanted, Item>): Promise<Item> {
  const body = bodyOf(wanted);
  try {
    return await send(body);
  } catch (failure) {
    const latest = isStaleEditError(failure) ? await read().catch(() => undefined) : undefined;
    if (latest && JSON.stringify(bodyOf(latest)) === JSON.stringify(body)) return latest;
    throw failure;
  }
}
