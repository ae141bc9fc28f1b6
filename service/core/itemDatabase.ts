import { accessKinds } from './accessKinds.ts';
import { Backup } from './backup.ts';
import { isBackupDue } from './backupFile.ts';
import { setAside, setUnreadableAside } from './damagedItems.ts';
import type { Database, Value } from './database.ts';
import { closeItems, deleteDamagedFiles, openItems } from './openItems.ts';
import { keepReserve, withReserve } from './reserve.ts';

type Statement = [sql: string, ...values: Value[]];

const hourMs = 3_600_000;

/**
 * The database with all items, and its backup. Most changes reach the backup only when it is replaced, once a day.
 * Changes of who has access to what, and everything inside `withBackup`, are applied to the backup at once. Deletions
 * also work on a full disk.
 */
export class ItemDatabase {
  /** Undefined after the database was closed. Changes are ignored then. */
  #items?: Database;
  readonly #backup: Backup;
  readonly #backupTimer;
  /** Whether changes also go to the backup at once. Set while `withBackup` runs. */
  #appliesToBackup = false;
  /** Changes for the backup that wait until the transaction is committed. */
  #backupChanges: Statement[] = [];

  constructor(private readonly folder: string) {
    const items = openItems(folder);
    this.#items = items;
    this.#backup = new Backup(items, folder);
    if (isBackupDue(folder)) this.#backup.replace();
    keepReserve(folder);
    // Replace the backup once a day, because the service may run for months.
    this.#backupTimer = setInterval(() => {
      if (isBackupDue(folder)) void this.#backup.replaceInBackground();
    }, hourMs).unref();
  }

  /**
   * Runs work on the database. If an item with damaged JSON makes the work fail, sets that item aside and tries again.
   */
  #skippingDamage<Result>(work: (items: Database) => Result): Result | undefined {
    const items = this.#items;
    if (!items) return undefined;
    try {
      return work(items);
    } catch (failure) {
      const isJsonDamaged = String(failure).includes('malformed JSON');
      if (!isJsonDamaged || !setUnreadableAside(items)) throw failure;
      return work(items);
    }
  }

  all<Row>(...statement: Statement): Row[] {
    return this.#skippingDamage((items) => items.all<Row>(...statement)) ?? [];
  }

  #run(...statement: Statement): number {
    const changes = this.#skippingDamage((items) => items.run(...statement)) ?? 0;
    if (this.#appliesToBackup) {
      this.#backupChanges.push(statement);
      if (!this.#items?.isInTransaction) this.#updateBackup();
    }
    return changes;
  }

  #updateBackup() {
    const changes = this.#backupChanges.splice(0);
    if (changes.length === 0) return;
    this.#backup.apply((backup) =>
      backup.transact(() => changes.forEach((each) => backup.run(...each))),
    );
  }

  /** Runs a statement that writes an item of the given kind. */
  write(kind: string, ...statement: Statement) {
    if (accessKinds.has(kind)) this.withBackup(() => this.#run(...statement));
    else this.#run(...statement);
  }

  /** Runs a statement that deletes items of the given kind. */
  delete(kind: string, ...statement: Statement) {
    if (accessKinds.has(kind)) this.withBackup(() => this.#run(...statement));
    else this.withReserve(() => this.#run(...statement));
  }

  /**
   * Deletes items of any kind from the database or, if it has no such items left, from the backup. Returns how many were
   * deleted, so that the caller can repeat a limited deletion until none are left in either of them.
   */
  deleteEverywhere(...statement: Statement): number {
    const changes = this.withReserve(() => this.#run(...statement));
    return changes || (this.#backup.apply((backup) => backup.run(...statement)) ?? 0);
  }

  makeIndex(sql: string) {
    try {
      this.#items?.once(sql);
    } catch {
      // The disk may be full. The query also works without the index.
    }
  }

  setAside(condition: string, ...values: Value[]) {
    if (this.#items) setAside(this.#items, condition, ...values);
  }

  /** Runs the work in one transaction. If it throws, nothing is changed. */
  transact<Result>(work: () => Result): Result {
    if (!this.#items || this.#items.isInTransaction) return work();
    try {
      const result = this.#items.transact(work);
      this.#updateBackup();
      return result;
    } finally {
      // After a failure, these changes must not reach the backup.
      this.#backupChanges = [];
    }
  }

  /** Runs work that must succeed even on a full disk. A deletion needs some space before it frees any. */
  withReserve<Result>(work: () => Result): Result {
    // Inside a transaction, a retry has to repeat the whole transaction, which only its caller can do.
    if (!this.#items || this.#items.isInTransaction) return work();
    return withReserve(this.folder, work, () => {
      this.#items?.emptyLog();
      this.#backup.emptyLog();
    });
  }

  /** Runs work that must succeed even on a full disk, and applies its changes to the backup, too. */
  withBackup<Result>(work: () => Result): Result {
    const before = this.#appliesToBackup;
    this.#appliesToBackup = true;
    try {
      return this.withReserve(work);
    } finally {
      this.#appliesToBackup = before;
    }
  }

  /** Removes the remains of deleted data from all files in the folder. */
  removeRemains() {
    if (!this.#items) return;
    this.#items.emptyLog();
    this.#backup.apply((backup) => backup.emptyLog());
    deleteDamagedFiles(this.folder);
  }

  close() {
    if (!this.#items) return;
    clearInterval(this.#backupTimer);
    this.#backup.close();
    closeItems(this.#items, this.folder);
    this.#items = undefined;
  }
}
