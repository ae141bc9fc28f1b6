import {
  type DBSchema,
  type IDBPDatabase,
  type IDBPTransaction,
  type OpenDBCallbacks,
  openDB,
  type StoreNames,
  type StoreValue,
} from 'idb';

interface DatabasePlan<Schema extends DBSchema> {
  name: string;
  version: number;
  /** Brings the stores of an older version up to date; `from` is 0 for a new database. */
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
  /** Reads the stores as they all are at one moment. */
  read<Names extends StoreNames<Schema>[], Result>(
    stores: [...Names],
    work: Work<Schema, Names, 'readonly', Result>,
  ): Promise<Result>;
  /**
   * Resolves once all that the work wrote is on the disk. When the work fails, nothing of it is. It may await only the
   * stores themselves: the browser refuses requests that come after anything else.
   */
  write<Names extends StoreNames<Schema>[], Result>(
    stores: [...Names],
    work: Work<Schema, Names, 'readwrite', Result>,
  ): Promise<Result>;
  /**
   * Resolves once the items are on the disk, all or none. Those without a blob get there even if the page goes away in this
   * moment: nothing of it waits for an answer.
   */
  put<Name extends StoreNames<Schema>>(
    store: Name,
    ...items: StoreValue<Schema, Name>[]
  ): Promise<void>;
}

/** How long an opening may wait for its turn without a word. */
const patienceMs = 10_000;
/** WebKit forgets to answer now and then, and answers whoever asks again. */
const patienceWithOne = 5000;

/** Another page keeps a database from being opened. */
export class DatabaseInUseError extends Error {
  override name = 'DatabaseInUseError';
}

/** The databases that other pages hold. Whoever opens them again would wait behind the first, without a word. */
const held = new Set<string>();

/** Opens a database. Fails where another page keeps it from being opened, as that may take for ever. */
export const openUnblocked = <Schema extends DBSchema>(
  name: string,
  version: number,
  { upgrade, ...callbacks }: OpenDBCallbacks<Schema>,
): Promise<IDBPDatabase<Schema>> =>
  new Promise((resolve, reject) => {
    const refuse = () => reject(new DatabaseInUseError(`${name} is in use by another page`));
    if (held.has(name)) return refuse();
    let isOver = false;
    const timers: ReturnType<typeof setTimeout>[] = [];
    const stopWaiting = () => timers.forEach(clearTimeout);
    const end = () => {
      isOver = true;
      stopWaiting();
    };
    const giveUp = () => {
      end();
      held.add(name);
      refuse();
    };

    async function ask(): Promise<void> {
      try {
        const database = await openDB<Schema>(name, version, {
          ...callbacks,
          upgrade(...change) {
            stopWaiting();
            return upgrade?.(...change);
          },
          blocked: giveUp,
        });
        if (isOver) return database.close();
        end();
        resolve(database);
      } catch (failure) {
        end();
        reject(failure as Error);
      } finally {
        held.delete(name);
      }
    }

    // Behind the opening of a third page the browser does not say that this one is blocked.
    timers.push(
      setTimeout(() => void ask(), patienceWithOne),
      setTimeout(() => {
        giveUp();
        // Nor does it say when it has lost an opening: the next one who asks later finds out.
        setTimeout(() => held.delete(name), patienceMs);
      }, patienceMs),
    );
    void ask();
  });

const holdsBlob = (item: object): boolean =>
  Object.values(item).some((value) => value instanceof Blob);

/**
 * A database of this device. It opens at its first use, and again after the browser has closed it.
 *
 * Windows of the version before go on while a new one is delivered, and one that opens a higher `version` cuts them off:
 * their recordings pause for good. So the version of a database that holds sound stays as it is, and a new store gets a
 * database of its own. Fields are only added, and never change their name, type or meaning. That holds for the messages
 * in `schema/`, too, which are stored as JSON.
 */
export function createDatabase<Schema extends DBSchema>({
  name,
  version,
  upgrade,
}: DatabasePlan<Schema>): Database<Schema> {
  let opened: Promise<IDBPDatabase<Schema>> | undefined;

  function open(): Promise<IDBPDatabase<Schema>> {
    const forget = () => {
      if (opened === opening) opened = undefined;
    };
    const opening = openUnblocked<Schema>(name, version, {
      upgrade: (database, from, _to, transaction) => upgrade(database, from, transaction),
      blocking(_, __, { target }) {
        forget();
        (target as IDBDatabase).close();
      },
      terminated: forget,
    });
    opened = opening;
    opening.catch(forget);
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
      // A phone that slept may have lost the connection without a word.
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
    // The browser commits a transaction of which nothing is asked, and would keep half of a work that fails later.
    const keepOpen = async () => {
      while (isWorking) await transaction.objectStore(stores[0]!).getKey(0 as never);
    };
    keepOpen().catch(() => {});
    let result: Result;
    try {
      result = await work(transaction);
    } catch (failure) {
      // Unless a failed request has aborted it already.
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
      const asked = items.map((item) => store.put(item));
      // Committed by a page that is closed just then, Chromium may keep a blob that nobody can ever read.
      if (!items.some(holdsBlob)) transaction.commit();
      // Of an item that finds the disk full, Chromium may never answer the request itself.
      await Promise.all([...asked, done]);
    },
  };
}
