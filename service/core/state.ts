import { createHmac, randomBytes } from 'node:crypto';
import { setImmediate as handleRequests } from 'node:timers/promises';
import { ItemDatabase } from './itemDatabase.ts';
import { Items } from './items.ts';
import { Table, type Codec } from './table.ts';

/** Finds the numbers in ids such as "12" or "segment-12", and the uid of an owner. */
const numbersInIds = /(?:^\["|[iI]d":"?)[a-z-]*(\d{1,15})(?=[" ,}])/g;

/** What a signature is for. Each purpose has its own secret key. */
type Purpose =
  | 'access token'
  | 'upload form'
  | 'live picture'
  | 'conversation'
  | 'object address'
  | 'invitation'
  | 'recording device'
  | 'referral'
  | 'suggestion'
  | 'request';

/** Stores all data of the service in one folder. */
export class State {
  readonly #database;
  readonly #items;
  readonly #tables = new Map<string, Table<unknown>>();
  readonly #numbers: Table<number>;
  /** Set when the folder was closed. Work that is still running can't store anything then. */
  isClosed = false;

  constructor(readonly folder: string) {
    this.#database = new ItemDatabase(folder);
    this.#items = new Items(this.#database);
    this.#numbers = this.table('numbers');
    if (this.#numbers.get('all') === undefined) this.#numbers.put('all', this.#highestNumber());
  }

  /** Returns the table with the given name. All callers get the same object. */
  table<Item>(name: string, codec?: Codec<Item>) {
    const table = this.#tables.get(name) ?? (new Table(this.#items, name, codec) as Table<unknown>);
    this.#tables.set(name, table);
    return table as Table<Item>;
  }

  changesSince(...asked: Parameters<Items['changesSince']>) {
    return this.#items.changesSince(...asked);
  }

  /** Runs the work in one transaction, which is faster than single writes. If the work throws, nothing is changed. */
  transact<Result>(work: () => Result): Result {
    try {
      return this.#database.transact(work);
    } catch (failure) {
      this.#clearMemory();
      throw failure;
    }
  }

  /**
   * Runs the work in one transaction, and applies its changes to the backup, too. Used for deletions, so that a
   * restored backup doesn't contain deleted data. Works even on a full disk.
   */
  withBackup<Result>(work: () => Result): Result {
    return this.#database.withBackup(() => this.transact(work));
  }

  /** Runs work that must succeed even on a full disk. */
  withReserve<Result>(work: () => Result): Result {
    return this.#database.withReserve(work);
  }

  close() {
    this.isClosed = true;
    this.#database.close();
  }

  /** Deletes all data of a user for good, without blocking the service. */
  async forget(uid: number) {
    this.#items.forgotten.add(uid);
    while (this.#items.deleteSomeOf(uid, 25)) await handleRequests();
    this.#clearMemory();
    this.#database.removeRemains();
  }

  isForgotten(uid: number) {
    return this.#items.forgotten.has(uid);
  }

  #clearMemory() {
    for (const table of this.#tables.values()) table.clearMemory();
  }

  /** Returns the next id for a kind of item: 1, 2, 3 and so on. No id is returned twice. */
  nextId(kind: string) {
    const last = Math.max(this.#numbers.get(kind) ?? 0, this.#numbers.get('all')!);
    return this.#numbers.put(kind, last + 1);
  }

  /** Returns a signature, which later proves that the service has issued the text for this purpose. */
  sign(purpose: Purpose, text: string) {
    const secrets = this.table<string>('secrets');
    const secret = secrets.get(purpose) ?? secrets.put(purpose, randomBytes(32).toString('hex'));
    return createHmac('sha256', secret).update(text).digest('base64url');
  }

  /**
   * Returns the highest number in any id. New ids must be higher, because an old id could still give access to other
   * data.
   */
  #highestNumber() {
    let highest = 0;
    for (const [id, json] of this.#items.everything())
      for (const [, number] of `["${id}",${json}`.matchAll(numbersInIds))
        highest = Math.max(highest, Number(number));
    return highest;
  }
}
