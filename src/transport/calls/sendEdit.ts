import { isStaleEditError } from '#transport/failures/errors.ts';

interface Edit<Wanted, Item> {
  wanted: Wanted;
  /** What is sent for it, with the version that the user saw. */
  bodyOf: (item: Wanted | Item) => unknown;
  send: (body: unknown) => Promise<Item>;
  read: () => Promise<Item>;
}

/**
 * Writes an item that others may change, too. One that is already as it is wanted is no conflict: only the answer to an
 * earlier attempt got lost, or another device has written the same.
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
