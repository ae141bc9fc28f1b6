import { setImmediate as handleRequests } from 'node:timers/promises';
import type { Items } from './items.ts';
import { yieldRegularly } from './patience.ts';

type Id = string | number | bigint;

/** Converts items to JSON and back. */
export interface Codec<Item> {
  toJson(item: Item): unknown;
  fromJson(json: unknown): Item;
}

const plain = { toJson: (item: unknown) => item, fromJson: (json: unknown) => json };

const deletedAtOnce = 25;

/** Stores items of one kind in the database. */
export class Table<Item> {
  constructor(
    private readonly items: Items,
    private readonly kind: string,
    private readonly codec = plain as Codec<Item>,
  ) {}

  get(id: Id): Item | undefined {
    return this.#read([String(id)])[0]?.[1];
  }

  /** Returns the ids of all items, or of the user's items, the oldest first. */
  ids(uid?: number) {
    return this.items.idsOf(this.kind, uid);
  }

  entries() {
    return this.#read(this.ids());
  }

  all() {
    return this.entries().map(([, item]) => item);
  }

  /** Returns the user's items, the oldest first. */
  of(uid: number) {
    return this.#read(this.ids(uid)).map(([, item]) => item);
  }

  /**
   * Returns the ids of the user's items, sorted by the time at `path`, the latest first. `from` and `until` limit them
   * to a range of seconds.
   */
  latest(uid: number, path: string, from?: number, until?: number) {
    const second = (at: number) =>
      new Date(at).toISOString().slice(0, 'yyyy-mm-ddThh:mm:ss'.length);
    const isAll = from === undefined || until === undefined;
    const between = isAll ? [] : ([second(from), `${second(until)}~`] as const);
    return this.items.idsByTime(this.kind, uid, path, ...between);
  }

  idsUnder(beginning: string) {
    return this.items.idsUnder(this.kind, beginning);
  }

  /** Returns the items whose ids begin with the given text. */
  under(beginning: string) {
    return this.#read(this.idsUnder(beginning));
  }

  /**
   * Returns the items that have the given value at a path in their JSON. With null, returns those that have no value
   * there.
   */
  with(path: string, value: string | number | null) {
    return this.#read(this.items.idsWith(this.kind, path, value));
  }

  /** Returns the items with the given ids, in the same order. Unknown ids are ignored. */
  #read(ids: string[]): [id: string, item: Item][] {
    const found = new Map(this.items.read(this.kind, ids).map(({ id, json }) => [id, json]));
    return ids
      .filter((id) => found.has(id))
      .map((id) => [id, this.codec.fromJson(JSON.parse(found.get(id)!))]);
  }

  /** Stores an item, unless its user was deleted. */
  put(id: Id, item: Item) {
    const content = this.codec.toJson(item);
    const json = JSON.stringify(content);
    const { uid } = Object(content) as { uid?: number };
    if (this.items.forgotten.has(uid!)) return item;
    this.items.write({ kind: this.kind, id: String(id), owner: uid, json });
    return item;
  }

  delete(...ids: Id[]) {
    this.items.delete(this.kind, ids.map(String));
  }

  /** Deletes the items whose ids begin with the given text, with a single query. */
  deleteUnder(beginning: string) {
    this.items.deleteUnder(this.kind, beginning);
  }

  /** Deletes many items in groups, without blocking the service. */
  async deleteInSteps(ids: string[]) {
    for (let done = 0; done < ids.length; done += deletedAtOnce) {
      this.delete(...ids.slice(done, done + deletedAtOnce));
      await handleRequests();
    }
  }

  /** Deletes the items for which `isMeant` returns true. */
  deleteWhere(isMeant: (item: Item, id: string) => boolean) {
    const matching = this.entries().filter(([id, item]) => isMeant(item, id));
    this.delete(...matching.map(([id]) => id));
  }

  /** Deletes the user's items for which `isMeant` returns true, without blocking the service. */
  async deleteWhereInSteps(uid: number, isMeant: (item: Item) => boolean) {
    const nextTurn = yieldRegularly();
    const matchingIds: string[] = [];
    for (const id of this.ids(uid)) {
      const item = this.get(id);
      if (item !== undefined && isMeant(item)) matchingIds.push(id);
      await nextTurn();
    }
    await this.deleteInSteps(matchingIds);
  }
}
