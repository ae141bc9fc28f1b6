import { createHmac, randomBytes } from 'node:crypto';
import { join } from 'node:path';
import { setImmediate as handleRequests } from 'node:timers/promises';
import { copyDaily, copyIn, expectDatabase } from './dailyCopy.ts';
import { Database, removeDatabase } from './database.ts';
import { Items, itemSchema } from './items.ts';
import { Table, type Codec } from './table.ts';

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
  | 'suggestion';

const hourMs = 60 * 60_000;

/** Stores all data of the service in one folder. */
export class State {
  readonly #database;
  readonly #items;
  readonly #copyTimer;
  readonly #tables = new Map<string, Table<unknown>>();
  readonly #numbers: Table<number>;
  /** Set when the folder was closed. Work that is still running can't store anything then. */
  isClosed = false;

  constructor(readonly folder: string) {
    const file = join(folder, 'vorlane.db');
    expectDatabase(file, folder);
    this.#database = new Database(file, itemSchema);
    copyDaily(this.#database, folder);
    this.#copyTimer = setInterval(() => copyDaily(this.#database, folder), hourMs).unref();
    this.#items = new Items(this.#database);
    this.#numbers = this.table('numbers');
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
   * Deletes something in one transaction. First removes the daily copy of the database, because it contains the same
   * data. On a full disk, this also makes room for the transaction.
   */
  transactDeletion<Result>(work: () => Result): Result {
    removeDatabase(copyIn(this.folder));
    return this.transact(work);
  }

  close() {
    this.isClosed = true;
    clearInterval(this.#copyTimer);
    this.#database.close();
  }

  /** Deletes all data of a user for good, without blocking the service. */
  async forget(uid: number) {
    this.#items.forgotten.add(uid);
    while (this.#items.deleteSomeOf(uid, 25)) await handleRequests();
    this.#clearMemory();
    // The database and a new copy of it may contain remains of the deleted data.
    this.#database.emptyLog();
    removeDatabase(copyIn(this.folder));
  }

  isForgotten(uid: number) {
    return this.#items.forgotten.has(uid);
  }

  #clearMemory() {
    for (const table of this.#tables.values()) table.clearMemory();
  }

  /** Returns the next id for a kind of item: 1, 2, 3 and so on. No id is returned twice. */
  nextId(kind: string) {
    // Some folders contain a lower limit for the ids of all kinds.
    const last = Math.max(this.#numbers.get(kind) ?? 0, this.#numbers.get('all') ?? 0);
    return this.#numbers.put(kind, last + 1);
  }

  /** Returns a signature, which later proves that the service has issued the text for this purpose. */
  sign(purpose: Purpose, text: string) {
    const secrets = this.table<string>('secrets');
    const secret = secrets.get(purpose) ?? secrets.put(purpose, randomBytes(32).toString('hex'));
    return createHmac('sha256', secret).update(text).digest('base64url');
  }
}
