import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import {
  type BackupChange,
  makeBackup,
  openBackup,
  removeBackup,
  removeNewBackup,
  placePreparedBackup,
} from './backupFile.ts';
import type { Database } from './database.ts';
import { withReserve } from './reserve.ts';

/** The backup, which replaces the database if the database is damaged. */
export class Backup {
  /** The open backup. It is opened at its first change. */
  #database?: Database;
  /**
   * Changes since a worker thread began to prepare a new backup. They must be repeated on the new backup. Undefined while
   * no new backup is being prepared.
   */
  #changesToRepeat?: BackupChange[];

  constructor(
    private readonly items: Database,
    private readonly folder: string,
  ) {}

  /** Replaces the backup by a new one. If that fails, the old backup stays. */
  replace() {
    this.close();
    makeBackup(this.items, this.folder);
  }

  /** Replaces the backup by a new one, without blocking the service. If that fails, the old backup stays. */
  async replaceInBackground() {
    if (this.#changesToRepeat) return;
    this.#changesToRepeat = [];
    try {
      const isCopyComplete = await this.items.withUnchangedFile(() => this.#prepareInThread());
      if (!isCopyComplete) return;
      this.close();
      placePreparedBackup(this.folder, this.#changesToRepeat);
    } catch (failure) {
      console.warn(`The database could not be copied: ${String(failure)}`);
    } finally {
      this.#changesToRepeat = undefined;
      removeNewBackup(this.folder);
    }
  }

  #prepareInThread() {
    const thread = new Worker(new URL('backupThread.mjs', import.meta.url), {
      workerData: { folder: this.folder, now: Date.now() },
      execArgv: [],
    });
    thread.unref();
    return once(thread, 'exit');
  }

  /** Applies a change to the backup, if there is one. */
  apply<Result>(change: (backup: Database) => Result): Result | undefined {
    this.#changesToRepeat?.push(change);
    return this.#run(change);
  }

  /** Runs work on the backup. If it fails, makes a new backup, because the old one could restore deleted data. */
  #run<Result>(work: (backup: Database) => Result): Result | undefined {
    const openAndWork = () => {
      this.#database ??= openBackup(this.folder);
      return this.#database && work(this.#database);
    };
    try {
      return withReserve(this.folder, openAndWork, () => this.emptyLog());
    } catch (failure) {
      console.warn(
        `The backup of the database can't be changed and is replaced: ${String(failure)}`,
      );
      this.#database?.abandon();
      this.#database = undefined;
      removeBackup(this.folder);
      if (!this.#changesToRepeat) makeBackup(this.items, this.folder);
      return undefined;
    }
  }

  /** Frees the disk space that the backup no longer needs. */
  emptyLog() {
    this.#database?.emptyLog();
  }

  close() {
    if (this.#database) this.#run((backup) => backup.close());
    this.#database = undefined;
  }
}
