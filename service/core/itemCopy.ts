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

/** The copy that takes the place of the file of all items, should that be damaged. */
export class ItemCopy {
  #copy?: Database;
  /** What the next copy has to hear, while a thread prepares it. */
  #news?: Work[];

  constructor(
    private readonly items: Database,
    private readonly folder: string,
  ) {}

  /** Makes it anew. Where that fails, the one before stays. */
  renew() {
    this.close();
    copyItems(this.items, this.folder);
  }

  /** Does so while others are answered: to copy and check everything takes a while. */
  async renewApart() {
    if (this.#news) return;
    const news: Work[] = [];
    this.#news = news;
    try {
      const isPrepared = await this.items.atRest(() => this.#prepare());
      if (!isPrepared) return;
      await placeCopy(this.folder, () => {
        this.#news = [];
        this.close();
        return news;
      });
    } catch (failure) {
      console.warn(`There is no new copy of everything: ${String(failure)}`);
    } finally {
      this.#news = undefined;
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

  /** Does the work where there is a copy. One that cannot be told what to forget is worse than none: it is made anew. */
  tell<Result>(work: (copy: Database) => Result): Result | undefined {
    this.#news?.push(work);
    const openAndWork = () => {
      this.#copy ??= openCopy(this.folder);
      return this.#copy && work(this.#copy);
    };
    try {
      return withReserve(this.folder, openAndWork, () => this.settle());
    } catch (failure) {
      console.warn(`The copy of everything is made anew: ${String(failure)}`);
      this.#copy?.abandon();
      this.#copy = undefined;
      removeCopy(this.folder);
      if (!this.#news) copyItems(this.items, this.folder);
      return undefined;
    }
  }

  /** Gives back the room that it does not need. */
  settle() {
    this.#copy?.settle();
  }

  close() {
    if (this.#copy) this.tell((copy) => copy.close());
    this.#copy = undefined;
  }
}
