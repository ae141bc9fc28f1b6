import { setAside, setUnreadableAside } from './damagedItems.ts';
import { type Database, isLackOfRoom, type Value } from './database.ts';
import { takeOverFormerItems } from './formerItems.ts';
import {
  closeItems,
  copyItems,
  forgetDamaged,
  isCopyDue,
  openCopy,
  openItems,
  removeCopy,
} from './itemFile.ts';
import { keepReserve, spendReserve } from './reserve.ts';

/** Whatever lets people in. */
const access = new Set([
  'accounts',
  'admin_principals',
  'admin_roles',
  'conference_helpers',
  'connector',
  'deletions',
  'first_start',
  'invites',
  'owned_share',
  'project',
  'project_devices',
  'project_invitation',
  'project_members',
  'project_moments',
  'project_removals',
  'secrets',
  'sessions',
  'share',
]);

type Statement = [sql: string, ...values: Value[]];

/**
 * The database of all items, with the copy that takes its place should it be damaged. What is taken back stays so: the
 * copy hears of it at once, and there is always room on the disk for it.
 */
export class ItemDatabase {
  readonly #database: Database;
  #copy?: Database;
  /** What the copy is to hear of. */
  #news?: Statement[];
  /** What still goes on then is forgotten. */
  #isClosed = false;

  constructor(private readonly folder: string) {
    // To open it takes room, too.
    spendReserve(folder);
    this.#database = openItems(folder);
    const isEmpty = this.#database.all('SELECT place FROM items LIMIT 1').length === 0;
    const isNewerThanCopy = takeOverFormerItems(this.#database) || isCopyDue(folder);
    if (!isEmpty && isNewerThanCopy) copyItems(this.#database, folder);
    this.#copy = openCopy(folder);
    keepReserve(folder);
  }

  /** What one item spoils for others goes well once it is set aside. */
  #despiteDamage<Result>(work: () => Result): Result {
    try {
      return work();
    } catch (failure) {
      const isSpoilt = String(failure).includes('malformed JSON');
      if (!isSpoilt || !setUnreadableAside(this.#database)) throw failure;
      return work();
    }
  }

  all<Row>(...[sql, ...values]: Statement): Row[] {
    if (this.#isClosed) return [];
    return this.#despiteDamage(() => this.#database.all<Row>(sql, ...values));
  }

  #run(...statement: Statement) {
    if (this.#isClosed) return 0;
    const changes = this.#despiteDamage(() => this.#database.run(...statement));
    this.#news?.push(statement);
    return changes;
  }

  /** Writes an item of that kind. */
  write(kind: string, ...statement: Statement) {
    if (access.has(kind)) this.forGood(() => this.#run(...statement));
    else this.#run(...statement);
  }

  /** Deletes items of that kind. */
  delete(kind: string, ...statement: Statement) {
    if (access.has(kind)) this.forGood(() => this.#run(...statement));
    else this.withReserve(() => this.#run(...statement));
  }

  /** Deletes items from the copy, too, whatever their kind. Gives how many there were in one of them. */
  deleteEverywhere(...statement: Statement): number {
    const changes = this.withReserve(() => this.#run(...statement));
    return changes || (this.#inCopy((copy) => copy.run(...statement)) ?? 0);
  }

  /** What makes it faster to find something, unless the disk is full. */
  makeIndex(sql: string) {
    try {
      if (!this.#isClosed) this.#database.once(sql);
    } catch {
      // Everything is found without it, too.
    }
  }

  setAside(condition: string, ...values: Value[]) {
    if (!this.#isClosed) setAside(this.#database, condition, ...values);
  }

  /** Does all of it or nothing. */
  together<Result>(work: () => Result): Result {
    return this.#isClosed ? work() : this.#database.together(work);
  }

  /** Does what has to go well on a full disk, too: to delete something takes room before it gives some back. */
  withReserve<Result>(work: () => Result): Result {
    // Whoever began the transaction tries again.
    if (this.#isClosed || this.#database.isInTransaction) return work();
    try {
      return work();
    } catch (failure) {
      if (!isLackOfRoom(failure)) throw failure;
      spendReserve(this.folder);
      try {
        return work();
      } finally {
        this.#restoreReserve();
      }
    }
  }

  #restoreReserve() {
    try {
      for (const database of [this.#database, this.#copy]) database?.settle();
    } catch {
      // The reserve takes what room there is.
    }
    keepReserve(this.folder);
  }

  /** Does what has to go well on a full disk, and what no copy may bring back. */
  forGood<Result>(work: () => Result): Result {
    if (this.#news) return work();
    try {
      const result = this.withReserve(() => {
        this.#news = [];
        return work();
      });
      const news = this.#news!;
      this.#inCopy((copy) => copy.together(() => news.forEach((each) => copy.run(...each))));
      return result;
    } finally {
      this.#news = undefined;
    }
  }

  /** A copy that cannot forget is worse than none. The next start makes another. */
  #inCopy<Result>(work: (copy: Database) => Result): Result | undefined {
    const copy = this.#copy;
    try {
      return copy && this.withReserve(() => work(copy));
    } catch (failure) {
      console.warn(`The copy of everything is given up: ${String(failure)}`);
      this.#copy = undefined;
      copy?.abandon();
      removeCopy(this.folder);
      return undefined;
    }
  }

  /** Nothing of what was deleted everywhere is left in the folder. */
  settle() {
    if (this.#isClosed) return;
    this.#database.settle();
    this.#inCopy((copy) => copy.settle());
    forgetDamaged(this.folder);
  }

  close() {
    if (this.#isClosed) return;
    this.#inCopy((copy) => copy.close());
    this.#copy = undefined;
    closeItems(this.#database, this.folder);
    this.#isClosed = true;
  }
}
