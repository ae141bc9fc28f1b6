import { createHmac, randomBytes } from 'node:crypto';
import { join } from 'node:path';
import { setImmediate as handleRequests } from 'node:timers/promises';
import { Database } from './database.ts';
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

/** Stores all data of the service in one folder. */
export class State {
  readonly #database;
  readonly #items;
  readonly #numbers: Table<number>;
  /** Set when the folder was closed. Work that is still running can't store anything then. */
  isClosed = false;

  constructor(readonly folder: string) {
    this.#database = new Database(join(folder, 'vorlane.db'), itemSchema);
    this.#items = new Items(this.#database);
    this.#numbers = this.table('numbers');
  }

  table<Item>(name: string, codec?: Codec<Item>) {
    return new Table<Item>(this.#items, name, codec);
  }

  changesSince(...asked: Parameters<Items['changesSince']>) {
    return this.#items.changesSince(...asked);
  }

  /** Runs the work in one transaction, which is faster than single writes. If the work throws, nothing is changed. */
  transact<Result>(work: () => Result): Result {
    return this.#database.transact(work);
  }

  close() {
    this.isClosed = true;
    this.#database.close();
  }

  /** Deletes all data of a user for good, without blocking the service. */
  async forget(uid: number) {
    this.#items.forgotten.add(uid);
    while (this.#items.deleteSomeOf(uid, 25)) await handleRequests();
    this.#database.emptyLog();
  }

  isForgotten(uid: number) {
    return this.#items.forgotten.has(uid);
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
