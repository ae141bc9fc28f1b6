import { appendFileSync, existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

type Id = string | number | bigint;

/** How an item is written as JSON and read again. */
export interface Codec<Item> {
  toJson(item: Item): unknown;
  fromJson(json: unknown): Item;
}

const plain = { toJson: (item: unknown) => item, fromJson: (json: unknown) => json };

/** Things of one kind, held in memory and in a journal that the next start reads again. */
export class Table<Item> {
  readonly #items = new Map<string, Item>();
  #linesSinceRewrite = 0;
  #isClosed = false;

  constructor(
    private readonly file: string,
    private readonly codec = plain as Codec<Item>,
  ) {
    if (!existsSync(file)) return;
    // What follows the last line break was cut off by a crash.
    const lines = readFileSync(file, 'utf8').split('\n').slice(0, -1);
    const entries = lines.map((line) => JSON.parse(line) as [string, unknown]);
    // The last entry of an item is the one that counts; without a value it was deleted.
    for (const [id, json] of new Map(entries)) {
      if (json !== undefined) this.#items.set(id, codec.fromJson(json));
    }
    this.#rewrite();
  }

  get(id: Id) {
    return this.#items.get(String(id));
  }

  entries() {
    return [...this.#items];
  }

  all() {
    return [...this.#items.values()];
  }

  /** What cannot be written is not remembered either. */
  put(id: Id, item: Item) {
    this.#append(this.#line(String(id), item));
    this.#items.set(String(id), item);
    this.#shorten();
    return item;
  }

  delete(id: Id) {
    if (!this.#items.has(String(id))) return;
    this.#append(`${JSON.stringify([String(id)])}\n`);
    this.#items.delete(String(id));
    this.#shorten();
  }

  /** Leaves the journal to whoever opens it next; what still goes on here is forgotten. */
  close() {
    this.#isClosed = true;
  }

  #append(line: string) {
    if (this.#isClosed) return;
    appendFileSync(this.file, line);
    this.#linesSinceRewrite += 1;
  }

  #shorten() {
    if (this.#isClosed || this.#linesSinceRewrite <= 1000 + 2 * this.#items.size) return;
    this.#linesSinceRewrite = 0;
    try {
      this.#rewrite();
    } catch (failure) {
      // The long journal says the same.
      console.error(failure);
    }
  }

  #line(id: string, item: Item) {
    return `${JSON.stringify([id, this.codec.toJson(item)])}\n`;
  }

  /** Leaves out what was changed or deleted since. */
  #rewrite() {
    const lines = this.entries().map(([id, item]) => this.#line(id, item));
    writeFileSync(`${this.file}.new`, lines.join(''));
    renameSync(`${this.file}.new`, this.file);
  }
}
