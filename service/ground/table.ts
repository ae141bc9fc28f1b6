import {
  appendFileSync,
  existsSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { basename } from 'node:path';
import { crc32 } from 'node:zlib';

type Id = string | number | bigint;
/** Without a value, the item was deleted. */
type Entry = [id: string, json?: unknown];

/** How an item is written as JSON and read again. */
export interface Codec<Item> {
  toJson(item: Item): unknown;
  fromJson(json: unknown): Item;
}

const plain = { toJson: (item: unknown) => item, fromJson: (json: unknown) => json };

/** How much a journal may hold that no longer counts, beside as much as still does. */
const spareLength = 1_000_000;

function lineOf(entry: Entry) {
  const json = JSON.stringify(entry);
  return `${json}\t${crc32(json)}`;
}

/** Nothing for a line that is not as it was written. The first journals had no checksums. */
function entryIn(line: string) {
  const [json = '', checksum] = line.split('\t');
  if (checksum && Number(checksum) !== crc32(json)) return undefined;
  try {
    return JSON.parse(json) as Entry;
  } catch {
    return undefined;
  }
}

/** Things of one kind, held in memory and in a journal that the next start reads again. */
export class Table<Item> {
  /** Whether a part of the journal could not be read. */
  readonly isDamaged: boolean;
  readonly #items = new Map<string, Item>();
  #length: number;
  #lengthAtRewrite = 0;
  #isClosed = false;

  constructor(
    private readonly file: string,
    private readonly codec = plain as Codec<Item>,
  ) {
    const journal = existsSync(file) ? readFileSync(file, 'utf8') : '';
    const damaged: string[] = [];
    // The last entry of an item is the one that counts.
    const entries = new Map<string, unknown>();
    for (const line of journal.split('\n').filter(Boolean)) {
      const entry = entryIn(line);
      if (entry) entries.set(entry[0], entry[1]);
      else damaged.push(line);
    }
    for (const [id, json] of entries) {
      try {
        if (json !== undefined) this.#items.set(id, codec.fromJson(json));
      } catch {
        damaged.push(lineOf([id, json]));
      }
    }
    this.isDamaged = damaged.length > 0;
    this.#length = journal.length;
    if (journal) this.#rewrite(damaged);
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

  /** Stores the item, or fails and leaves everything as it was. */
  put(id: Id, item: Item) {
    this.#append([String(id), this.codec.toJson(item)]);
    this.#items.set(String(id), item);
    return item;
  }

  delete(id: Id) {
    if (!this.#items.has(String(id))) return;
    this.#append([String(id)]);
    this.#items.delete(String(id));
  }

  /** Deletes all such items, and what the journal still tells of them. */
  erase(isMeant: (item: Item, id: string) => boolean) {
    const meant = this.entries().filter(([id, item]) => isMeant(item, id));
    for (const [id] of meant) this.delete(id);
    if (meant.length > 0) this.#rewrite();
  }

  /** Leaves the journal to whoever opens it next; what still goes on here is forgotten. */
  close() {
    this.#isClosed = true;
  }

  #append(entry: Entry) {
    if (this.#isClosed) return;
    if (this.#length > 2 * this.#lengthAtRewrite + spareLength) this.#rewrite();
    // The line break stands first: what a full disk or a crash cut off before spoils no other entry.
    const line = `\n${lineOf(entry)}`;
    appendFileSync(this.file, line);
    this.#length += line.length;
  }

  /** Leaves out what was changed or deleted since, and sets aside what is damaged. */
  #rewrite(damaged: string[] = []) {
    if (this.#isClosed) return;
    const lines = this.entries().map(([id, item]) => lineOf([id, this.codec.toJson(item)]));
    const journal = lines.join('\n');
    const next = `${this.file}.new`;
    try {
      if (damaged.length > 0) this.#setAside(damaged);
      writeFileSync(next, journal);
      renameSync(next, this.file);
      this.#length = journal.length;
    } catch (failure) {
      // The long journal serves as well.
      console.warn(`${basename(this.file)} could not be written anew: ${String(failure)}`);
      rmSync(next, { force: true });
    }
    this.#lengthAtRewrite = this.#length;
  }

  #setAside(lines: string[]) {
    const place = `${this.file}.damaged`;
    appendFileSync(place, `${lines.join('\n')}\n`);
    console.warn(`Damaged and set aside: ${lines.length} entries, now in ${place}`);
  }
}
