import { isNotFoundError, isOutdatedError } from './errors.ts';

interface Changed<Item> {
  read: () => Promise<Item>;
  put: (item: Item) => void;
  drop: () => void;
}

/** After a change that was made against an old copy, the next one has the new copy, or none. */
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
