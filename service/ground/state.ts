import { createHmac, randomBytes } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Table, type Codec } from './table.ts';

const ending = '.jsonl';
/** The numbers in ids such as "12", "segment-12", or the uid of an owner. */
const numbersInIds = /(?:^\["|[iI]d":"?)[a-z-]*(\d{1,15})(?=[" ,}])/gm;

/** Everything that the service remembers, in one folder. */
export class State {
  readonly #tables = new Map<string, Table<unknown>>();
  readonly #numbers: Table<number>;
  /** What still goes on then has nothing left to write to. */
  isClosed = false;

  constructor(readonly folder: string) {
    this.#numbers = this.table('numbers');
    if (this.#numbers.isDamaged || this.#numbers.get('all') === undefined) {
      this.#numbers.put('all', this.#highestNumber());
    }
  }

  /** The things of that name: the same table for everyone who asks. */
  table<Item>(name: string, codec?: Codec<Item>) {
    const table =
      this.#tables.get(name) ?? (new Table(this.#journal(name), codec) as Table<unknown>);
    this.#tables.set(name, table);
    return table as Table<Item>;
  }

  close() {
    this.isClosed = true;
    for (const table of this.#tables.values()) table.close();
  }

  /** Deletes everything that belongs to the user, also where nobody has looked since the start. */
  forget(uid: number) {
    for (const name of this.#names()) {
      const table = this.#tables.get(name) ?? new Table(this.#journal(name));
      table.erase((item) => (item as { uid?: number }).uid === uid);
    }
  }

  /** 1, 2, 3 and so on for each kind of thing; no number is given twice. */
  nextId(kind: string) {
    const last = Math.max(this.#numbers.get(kind) ?? 0, this.#numbers.get('all')!);
    return this.#numbers.put(kind, last + 1);
  }

  /** Proves later that this service wrote the text. */
  sign(text: string) {
    const secrets = this.table<string>('secrets');
    const secret =
      secrets.get('signature') ?? secrets.put('signature', randomBytes(32).toString('hex'));
    return createHmac('sha256', secret).update(text).digest('base64url');
  }

  #journal(name: string) {
    return join(this.folder, name + ending);
  }

  #names() {
    const files = readdirSync(this.folder).filter((file) => file.endsWith(ending));
    return files.map((file) => file.slice(0, -ending.length));
  }

  /** Above this, every number is new: who got an old one would get what belongs to it. */
  #highestNumber() {
    const journals = this.#names().map((name) => readFileSync(this.#journal(name), 'utf8'));
    const found = journals.flatMap((journal) => [...journal.matchAll(numbersInIds)]);
    return found.reduce((highest, [, number]) => Math.max(highest, Number(number)), 0);
  }
}
