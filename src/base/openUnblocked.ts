import { type DBSchema, type IDBPDatabase, type OpenDBCallbacks, openDB } from 'idb';

/** After this time, a database that doesn't open counts as blocked by another page. */
const blockTimeoutMs = 10_000;
/**
 * After this time, the request to open a database is sent again, because WebKit sometimes ignores the first request.
 */
const repeatRequestMs = 5000;

/** Thrown if another page keeps a database from being opened. */
export class DatabaseInUseError extends Error {
  override name = 'DatabaseInUseError';
}

/**
 * Names of databases that another page blocks. A second request to open one would wait without an event, so it fails at
 * once.
 */
const blockedNames = new Set<string>();

/**
 * Opens a database. Throws `DatabaseInUseError` if another page blocks it, because that page may stay open for days.
 */
export const openUnblocked = <Schema extends DBSchema>(
  name: string,
  version: number,
  { upgrade, ...callbacks }: OpenDBCallbacks<Schema>,
): Promise<IDBPDatabase<Schema>> =>
  new Promise((resolve, reject) => {
    const rejectAsInUse = () => reject(new DatabaseInUseError(`${name} is in use by another page`));
    if (blockedNames.has(name)) return rejectAsInUse();
    let isSettled = false;
    const timers: ReturnType<typeof setTimeout>[] = [];
    const stopWaiting = () => timers.forEach(clearTimeout);
    const settle = () => {
      isSettled = true;
      stopWaiting();
    };
    const giveUp = () => {
      settle();
      blockedNames.add(name);
      rejectAsInUse();
    };

    async function requestOpening(): Promise<void> {
      try {
        const database = await openDB<Schema>(name, version, {
          ...callbacks,
          upgrade(...change) {
            stopWaiting();
            return upgrade?.(...change);
          },
          blocked: giveUp,
        });
        if (isSettled) return database.close();
        settle();
        resolve(database);
      } catch (failure) {
        settle();
        reject(failure as Error);
      } finally {
        blockedNames.delete(name);
      }
    }

    // If two other pages are involved, the browser may not fire `blocked`, so a timeout is needed as well.
    timers.push(
      setTimeout(() => void requestOpening(), repeatRequestMs),
      setTimeout(() => {
        giveUp();
        // The browser doesn't report when the block ends, either. After another timeout, the next caller may try again.
        setTimeout(() => blockedNames.delete(name), blockTimeoutMs);
      }, blockTimeoutMs),
    );
    void requestOpening();
  });
