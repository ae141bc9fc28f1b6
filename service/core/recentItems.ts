/** How much of each table stays in memory, in characters of JSON. */
const mostCharacters = 32_000_000;

/** An item in memory. `item` is undefined if there is no item with this id. */
interface Entry<Item> {
  item?: Item;
  size: number;
}

/** Keeps a part of a table in memory: the items that were read or written last. */
export class RecentItems<Item> {
  /** The entries by id, the oldest first. */
  readonly #entries = new Map<string, Entry<Item>>();
  #size = 0;

  get(id: string) {
    return this.#entries.get(id);
  }

  ids() {
    return [...this.#entries.keys()];
  }

  /** Adds an item, and removes the oldest items if there are too many. */
  set(id: string, item: Item | undefined, jsonLength: number) {
    this.delete(id);
    const size = jsonLength + id.length + 100;
    this.#entries.set(id, { item, size });
    this.#size += size;
    for (const [oldest] of this.#entries) {
      if (this.#size <= mostCharacters || oldest === id) break;
      this.delete(oldest);
    }
  }

  delete(id: string) {
    this.#size -= this.#entries.get(id)?.size ?? 0;
    this.#entries.delete(id);
  }

  clear() {
    this.#entries.clear();
    this.#size = 0;
  }
}
