import type { Database } from './database.ts';
import { copyItems, openCopy, removeCopy } from './itemFile.ts';
import { withReserve } from './reserve.ts';

/** The copy that takes the place of the file of all items, should that be damaged. */
export class ItemCopy {
  #copy?: Database;

  constructor(
    private readonly items: Database,
    private readonly folder: string,
  ) {}

  /** Makes it anew. Where that fails, the one before stays. */
  renew() {
    this.close();
    copyItems(this.items, this.folder);
  }

  /** Does the work where there is a copy. One that cannot be told what to forget is worse than none: it is made anew. */
  tell<Result>(work: (copy: Database) => Result): Result | undefined {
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
      copyItems(this.items, this.folder);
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
