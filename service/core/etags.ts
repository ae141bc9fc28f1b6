import { type Timestamp, timestampNow } from '@bufbuild/protobuf/wkt';
import { HttpError } from './httpError.ts';
import type { ApiRequest } from './routeTypes.ts';

/** An item with an etag, which changes with each change of the item. */
interface Tagged {
  etag: string;
  createdAt?: Timestamp;
  updatedAt?: Timestamp;
}

const changed = (code: string) =>
  new HttpError(409, code, 'The item has changed since it was read');

/** Throws if an item has changed since the client read it. */
export function expectEtag(current: { etag: string }, expected: string, code: string) {
  if (current.etag !== expected) throw changed(code);
}

/** Throws if an item with a revision number has changed since the client read it. */
export function expectRevision(current: { revision: bigint }, expected: bigint, code: string) {
  if (current.revision !== expected) throw changed(code);
}

/** Returns the item whose id is in the URL. Throws if it has changed since the client read it. */
export function getUnchanged<Item extends Tagged>(
  collection: { get: (uid: number, id: string) => Item },
  { uid, params }: ApiRequest,
  expected: string,
  code: string,
): Item {
  const current = collection.get(uid, params.id!);
  expectEtag(current, expected, code);
  return current;
}

export const nextEtag = ({ etag }: { etag: string }) => String(Number(etag) + 1);

/** Returns the etag and times of a new item. */
export function asNew(): Required<Tagged> {
  const now = timestampNow();
  return { createdAt: now, updatedAt: now, etag: '1' };
}

export const withChanges = <Item extends Tagged>(current: Item, changes: Partial<Item>): Item => ({
  ...current,
  ...changes,
  updatedAt: timestampNow(),
  etag: nextEtag(current),
});
