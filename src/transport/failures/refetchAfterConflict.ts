import { isNotFoundError, isOutdatedError } from './errors.ts';

interface Changed<Item> {
  read: () => Promise<Item>;
  put: (item: Item) => void;
  drop: () => void;
}

/**
 * After a conflict, replaces the outdated item with its latest version, or removes it if it was deleted. The user's
 * next change is then based on the latest version.
 */
export async function refetchAfterConflict<Item>(
  failure: unknown,
  { read, put, drop }: Changed<Item>,
): Promise<void> {
  if (!isOutdatedError(failure)) return;
  try {
    put(await read());
  } catch (refusal) {
    if (isNotFoundError(refusal)) drop();
  }
}
