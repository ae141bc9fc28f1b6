import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import type { Database } from './database.ts';
import {
  copyItems,
  dropPreparedCopy,
  openCopy,
  placeCopy,
  removeCopy,
  type Work,
} from './databaseFiles.ts';
import { withReserve } from './reserve.ts';

/** The copy of the database. It replaces the database if that is damaged. */
export class ItemCopy {
  #copy?: Database;
  /** Work on the former copy that must be repeated on the new one. Set only while a thread prepares the new copy. */
  #missedWork?: Work[];

  constructor(
    private readonly items: Database,
    private readonly folder: string,
  ) {}

  /** Replaces the copy by a new one. If that fails, the former copy stays. */
  renew() {
    this.close();
    copyItems(this.items, this.folder);
  }

  /** Replaces the copy by a new one without blocking the service. Copying and checking everything takes a while. */
  async renewApart() {
    if (this.#missedWork) return;
    const missed: Work[] = [];
    this.#missedWork = missed;
    try {
      const isPrepared = await this.items.atRest(() => this.#prepare());
      if (!isPrepared) return;
      await placeCopy(this.folder, () => {
        this.#missedWork = [];
        this.close();
        return missed;
      });
    } catch (failure) {
      console.warn(`The database could not be copied: ${String(failure)}`);
    } finally {
      this.#missedWork = undefined;
      dropPreparedCopy(this.folder);
    }
  }

  #prepare() {
    const thread = new Worker(new URL('copyThread.mjs', import.meta.url), {
      workerData: { folder: this.folder, now: Date.now() },
      execArgv: [],
    });
    thread.unref();
    return once(thread, 'exit');
  }

  /**
   * Runs work on the copy, if there is one. If the work fails, makes a new copy, because the former one could restore
   * deleted data.
   */
  apply<Result>(work: (copy: Database) => Result): Result | undefined {
    this.#missedWork?.push(work);
    const openAndWork = () => {
      this.#copy ??= openCopy(this.folder);
      return this.#copy && work(this.#copy);
    };
    try {
      return withReserve(this.folder, openAndWork, () => this.settle());
    } catch (failure) {
      console.warn(`The copy of the database can't be changed and is replaced: ${String(failure)}`);
      this.#copy?.abandon();
      this.#copy = undefined;
      removeCopy(this.folder);
      if (!this.#missedWork) copyItems(this.items, this.folder);
      return undefined;
    }
  }

  /** Frees the disk space that the copy no longer needs. */
  settle() {
    this.#copy?.settle();
  }

  close() {
    if (this.#copy) this.apply((copy) => copy.close());
    this.#copy = undefined;
  }
}
