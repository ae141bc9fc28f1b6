import { createHmac, randomBytes } from 'node:crypto';
import { setImmediate as others } from 'node:timers/promises';
import { ItemDatabase } from './itemDatabase.ts';
import { Items } from './items.ts';
import { Table, type Codec } from './table.ts';

/** The numbers in ids such as "12", "segment-12", or the uid of an owner. */
const numbersInIds = /(?:^\["|[iI]d":"?)[a-z-]*(\d{1,15})(?=[" ,}])/g;

/** What a signature proves. */
type Purpose =
  | 'access token'
  | 'growth programme'
  | 'upload form'
  | 'live picture'
  | 'conversation'
  | 'object address'
  | 'invitation'
  | 'recording device'
  | 'referral'
  | 'suggestion'
  | 'request';

/** Everything that the service remembers, in one folder. */
export class State {
  readonly #database;
  readonly #items;
  readonly #tables = new Map<string, Table<unknown>>();
  readonly #numbers: Table<number>;
  /** What still goes on then has nothing left to write to. */
  isClosed = false;

  constructor(readonly folder: string) {
    this.#database = new ItemDatabase(folder);
    this.#items = new Items(this.#database);
    this.#numbers = this.table('numbers');
    if (this.#numbers.get('all') === undefined) this.#numbers.put('all', this.#highestNumber());
  }

  /** The things of that name: the same table for everyone who asks. */
  table<Item>(name: string, codec?: Codec<Item>) {
    const table = this.#tables.get(name) ?? (new Table(this.#items, name, codec) as Table<unknown>);
    this.#tables.set(name, table);
    return table as Table<Item>;
  }

  changesSince(...asked: Parameters<Items['changesSince']>) {
    return this.#items.changesSince(...asked);
  }

  /** Does all of it or nothing, and faster than one by one. */
  together<Result>(work: () => Result): Result {
    try {
      return this.#database.together(work);
    } catch (failure) {
      this.#refresh();
      throw failure;
    }
  }

  /** The same for what is deleted or taken back: a full disk keeps nobody from it, and no copy brings it back. */
  withCopy<Result>(work: () => Result): Result {
    return this.#database.withCopy(() => this.together(work));
  }

  /** Does what has to go well on a full disk, too. */
  withReserve<Result>(work: () => Result): Result {
    return this.#database.withReserve(work);
  }

  close() {
    this.isClosed = true;
    this.#database.close();
  }

  /** Deletes everything that belongs to the user, for good, while others have their turns. */
  async forget(uid: number) {
    this.#items.forgotten.add(uid);
    while (this.#items.deleteSomeOf(uid, 25)) await others();
    this.#refresh();
    this.#database.settle();
  }

  isForgotten(uid: number) {
    return this.#items.forgotten.has(uid);
  }

  #refresh() {
    for (const table of this.#tables.values()) table.refresh();
  }

  /** 1, 2, 3 and so on for each kind of thing; no number is given twice. */
  nextId(kind: string) {
    const last = Math.max(this.#numbers.get(kind) ?? 0, this.#numbers.get('all')!);
    return this.#numbers.put(kind, last + 1);
  }

  /** Proves later that this service wrote the text, and what for: each purpose has a key of its own. */
  sign(purpose: Purpose, text: string) {
    const secrets = this.table<string>('secrets');
    const secret = secrets.get(purpose) ?? secrets.put(purpose, randomBytes(32).toString('hex'));
    return createHmac('sha256', secret).update(text).digest('base64url');
  }

  /** Above this, every number is new: who got an old one would get what belongs to it. */
  #highestNumber() {
    let highest = 0;
    for (const [id, json] of this.#items.everything())
      for (const [, number] of `["${id}",${json}`.matchAll(numbersInIds))
        highest = Math.max(highest, Number(number));
    return highest;
  }
}
