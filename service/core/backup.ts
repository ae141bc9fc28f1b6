import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import type { Database } from './database.ts';
import {
  makeBackup,
  dropPreparedBackup,
  openBackup,
  placeBackup,
  removeBackup,
  type Work,
} from './databaseFiles.ts';
import { withReserve } from './reserve.ts';

/** The backup, which replaces the database if the database is damaged. */
export class Backup {
  #database?: Database;
  /** Changes that must be repeated on the new backup. Set only while a worker thread prepares the new backup. */
  #missedWork?: Work[];

  constructor(
    private readonly items: Database,
    private readonly folder: string,
  ) {}

  /** Replaces the backup by a new one. If that fails, the former backup stays. */
  renew() {
    this.close();
    makeBackup(this.items, this.folder);
  }

  /** Replaces the backup by a new one, without blocking the service. */
  async renewApart() {
    if (this.#missedWork) return;
    const missed: Work[] = [];
    this.#missedWork = missed;
    try {
      const isPrepared = await this.items.atRest(() => this.#prepare());
      if (!isPrepared) return;
      await placeBackup(this.folder, () => {
        this.#missedWork = [];
        this.close();
        return missed;
      });
    } catch (failure) {
      console.warn(`The database could not be copied: ${String(failure)}`);
    } finally {
      this.#missedWork = undefined;
      dropPreparedBackup(this.folder);
    }
  }

  #prepare() {
    const thread = new Worker(new URL('backupThread.mjs', import.meta.url), {
      workerData: { folder: this.folder, now: Date.now() },
      execArgv: [],
    });
    thread.unref();
    return once(thread, 'exit');
  }

  /**
   * Runs work on the backup, if there is one. If the work fails, makes a new backup, because the old one could restore
   * deleted data.
   */
  apply<Result>(work: (backup: Database) => Result): Result | undefined {
    this.#missedWork?.push(work);
    const openAndWork = () => {
      this.#database ??= openBackup(this.folder);
      return this.#database && work(this.#database);
    };
    try {
      return withReserve(this.folder, openAndWork, () => this.settle());
    } catch (failure) {
      console.warn(
        `The backup of the database can't be changed and is replaced: ${String(failure)}`,
      );
      this.#database?.abandon();
      this.#database = undefined;
      removeBackup(this.folder);
      if (!this.#missedWork) makeBackup(this.items, this.folder);
      return undefined;
    }
  }

  /** Frees the disk space that the backup no longer needs. */
  settle() {
    this.#database?.settle();
  }

  close() {
    if (this.#database) this.apply((backup) => backup.close());
    this.#database = undefined;
  }
}
