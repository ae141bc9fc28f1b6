import {
  type DBSchema,
  type IDBPDatabase,
  type IDBPTransaction,
  type StoreNames,
  type StoreValue,
} from 'idb';
import { openUnblocked } from './openUnblocked.ts';

interface DatabasePlan<Schema extends DBSchema> {
  name: string;
  version: number;
  /** Creates or updates the object stores. `from` is the version on this device, or 0 for a new database. */
  upgrade(
    database: IDBPDatabase<Schema>,
    from: number,
    transaction: IDBPTransaction<Schema, StoreNames<Schema>[], 'versionchange'>,
  ): void;
}

type Mode = 'readonly' | 'readwrite';

type Work<Schema extends DBSchema, Names extends StoreNames<Schema>[], M extends Mode, Result> = (
  transaction: IDBPTransaction<Schema, Names, M>,
) => Result | Promise<Result>;

export interface Database<Schema extends DBSchema> {
  /** Reads several stores in one transaction, so that their contents match. */
  read<Names extends StoreNames<Schema>[], Result>(
    stores: [...Names],
    work: Work<Schema, Names, 'readonly', Result>,
  ): Promise<Result>;
  /**
   * Writes in one transaction. Resolves once everything is on the disk. If the work fails, nothing is written. The work
   * may await only requests to the stores: the browser ends the transaction when it waits for anything else.
   */
  write<Names extends StoreNames<Schema>[], Result>(
    stores: [...Names],
    work: Work<Schema, Names, 'readwrite', Result>,
  ): Promise<Result>;
  /**
   * Writes the items in one transaction, and resolves once they are on the disk. Items without a blob are stored even
   * if the page is closed right after this call.
   */
  put<Name extends StoreNames<Schema>>(
    store: Name,
    ...items: StoreValue<Schema, Name>[]
  ): Promise<void>;
}

const holdsBlob = (item: object): boolean =>
  Object.values(item).some((value) => value instanceof Blob);

/**
 * Returns a database on this device. Never raise the version of a database that holds sound: during an update, windows
 * with the older client would lose their connection, and their recordings would pause for good. Create a new database
 * for a new store. Only add fields, and never change the name, type or meaning of an existing field. The same holds for
 * the messages in `schema/`, because they are stored as JSON.
 */
export function createDatabase<Schema extends DBSchema>({
  name,
  version,
  upgrade,
}: DatabasePlan<Schema>): Database<Schema> {
  let opened: Promise<IDBPDatabase<Schema>> | undefined;

  function open(): Promise<IDBPDatabase<Schema>> {
    const forgetConnection = () => {
      if (opened === opening) opened = undefined;
    };
    const opening = openUnblocked<Schema>(name, version, {
      upgrade: (database, from, _to, transaction) => upgrade(database, from, transaction),
      blocking(_, __, { target }) {
        forgetConnection();
        (target as IDBDatabase).close();
      },
      terminated: forgetConnection,
    });
    opened = opening;
    opening.catch(forgetConnection);
    return opening;
  }

  async function begin<Names extends StoreNames<Schema>[], M extends Mode>(
    stores: Names,
    mode: M,
  ): Promise<IDBPTransaction<Schema, Names, M>> {
    const start = (database: IDBPDatabase<Schema>) =>
      database.transaction(stores, mode, { durability: 'strict' });
    const database = await (opened ?? open());
    try {
      return start(database);
    } catch (failure) {
      // After a sleep, a phone may have closed the connection without an event.
      if ((failure as Error).name !== 'InvalidStateError') throw failure;
      return start(await open());
    }
  }

  async function transact<Names extends StoreNames<Schema>[], M extends Mode, Result>(
    stores: Names,
    mode: M,
    work: Work<Schema, Names, M, Result>,
  ): Promise<Result> {
    const transaction = await begin(stores, mode);
    const ended = transaction.done.catch(() => {});
    let isWorking = true;
    // The browser commits a transaction as soon as it has no pending request. Work that fails later would be half
    // written. So keep sending requests until the work has ended.
    const keepOpen = async () => {
      while (isWorking) await transaction.objectStore(stores[0]!).getKey(0 as never);
    };
    keepOpen().catch(() => {});
    let result: Result;
    try {
      result = await work(transaction);
    } catch (failure) {
      // A failed request has already aborted the transaction.
      if (!transaction.error) transaction.abort();
      await ended;
      throw failure;
    } finally {
      isWorking = false;
    }
    await transaction.done;
    return result;
  }

  return {
    read: (stores, work) => transact(stores, 'readonly', work),
    write: (stores, work) => transact(stores, 'readwrite', work),
    async put(name, ...items) {
      const transaction = await begin([name], 'readwrite');
      const { done } = transaction;
      done.catch(() => {});
      const store = transaction.objectStore(name);
      const requests = items.map((item) => store.put(item));
      // Commit at once, so that the records are stored even if the page is closed now. With a blob, Chromium could then
      // store a record that can't be read.
      if (!items.some(holdsBlob)) transaction.commit();
      // If the disk is full, Chromium may never answer the request itself, so wait for the transaction, too.
      await Promise.all([...requests, done]);
    },
  };
}
