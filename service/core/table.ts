import { setImmediate as handleRequests } from 'node:timers/promises';
import type { Items } from './items.ts';
import { yieldRegularly } from './patience.ts';
import { RecentItems } from './recentItems.ts';

type Id = string | number | bigint;

/** Converts items to JSON and back. */
export interface Codec<Item> {
  toJson(item: Item): unknown;
  fromJson(json: unknown): Item;
}

const plain = { toJson: (item: unknown) => item, fromJson: (json: unknown) => json };

const deletedAtOnce = 25;

/**
 * Stores items of one kind on the disk. Keeps items and lists of ids in memory, so each change of the disk has to change
 * these, too.
 */
export class Table<Item> {
  readonly #recent = new RecentItems<Item>();
  /** The item ids of each user whose list has been requested so far. */
  readonly #idsByOwner = new Map<number, Set<string>>();

  constructor(
    private readonly items: Items,
    private readonly kind: string,
    private readonly codec = plain as Codec<Item>,
  ) {}

  get(id: Id): Item | undefined {
    const key = String(id);
    const recent = this.#recent.get(key);
    if (recent) return recent.item;
    const [found] = this.items.read(this.kind, [key]);
    if (found) return this.#parse(found);
    this.#recent.set(key, undefined, 0);
    return undefined;
  }

  #parse({ id, json }: { id: string; json: string }) {
    const item = this.codec.fromJson(JSON.parse(json));
    this.#recent.set(id, item, json.length);
    return item;
  }

  /** Returns the ids of all items, or of the user's items, the oldest first. */
  ids(uid?: number) {
    return uid === undefined ? this.items.idsOf(this.kind) : [...this.#idsOf(uid)];
  }

  entries() {
    return this.#read(this.ids());
  }

  all() {
    return this.entries().map(([, item]) => item);
  }

  #idsOf(uid: number) {
    const ids = this.#idsByOwner.get(uid) ?? new Set(this.items.idsOf(this.kind, uid));
    this.#idsByOwner.set(uid, ids);
    return ids;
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

  /** Loads the user's items into memory without blocking the service. Reading them for the first time takes a while. */
  async prepare(uid: number) {
    const nextTurn = yieldRegularly();
    for (const id of this.ids(uid)) {
      this.get(id);
      await nextTurn();
    }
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

  /**
   * Returns the items with the given ids. Reads all items that are not in memory with one query, because thousands of
   * queries would take seconds.
   */
  #read(ids: string[]) {
    const items = new Map(ids.map((id) => [id, this.#recent.get(id)?.item]));
    const others = ids.filter((id) => !this.#recent.get(id));
    for (const found of this.items.read(this.kind, others)) items.set(found.id, this.#parse(found));
    return [...items].filter((entry): entry is [string, Item] => entry[1] !== undefined);
  }

  /** Stores an item. If this fails, nothing is changed. */
  put(id: Id, item: Item) {
    const key = String(id);
    const content = this.codec.toJson(item);
    const json = JSON.stringify(content);
    const { uid } = Object(content) as { uid?: number };
    if (this.items.forgotten.has(uid!)) return item;
    this.items.write({ kind: this.kind, id: key, owner: uid, json });
    for (const [owner, ids] of this.#idsByOwner) {
      if (owner === uid) ids.add(key);
      else ids.delete(key);
    }
    this.#recent.set(key, item, json.length);
    return item;
  }

  delete(...ids: Id[]) {
    this.#delete(ids.map(String));
  }

  /** Deletes the items whose ids begin with the given text, with a single query. */
  deleteUnder(beginning: string) {
    this.items.deleteUnder(this.kind, beginning);
    const idsInMemory = [this.#recent.ids(), ...this.#idsByOwner.values()].flatMap((ids) => [
      ...ids,
    ]);
    this.#removeFromMemory(idsInMemory.filter((id) => id.startsWith(beginning)));
  }

  #delete(ids: string[]) {
    this.items.delete(this.kind, ids);
    this.#removeFromMemory(ids);
  }

  #removeFromMemory(ids: string[]) {
    for (const id of ids) {
      this.#recent.delete(id);
      for (const ownedIds of this.#idsByOwner.values()) ownedIds.delete(id);
    }
  }

  /** Deletes many items in groups, without blocking the service. */
  async deleteInSteps(ids: string[]) {
    for (let done = 0; done < ids.length; done += deletedAtOnce) {
      this.#delete(ids.slice(done, done + deletedAtOnce));
      await handleRequests();
    }
  }

  /** Deletes the items for which `isMeant` returns true. */
  deleteWhere(isMeant: (item: Item, id: string) => boolean) {
    this.#delete(this.entries().flatMap(([id, item]) => (isMeant(item, id) ? id : [])));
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

  /** Forgets all items in memory, so that they are read from the disk again. */
  clearMemory() {
    this.#recent.clear();
    this.#idsByOwner.clear();
  }
}
