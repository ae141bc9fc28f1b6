import { setAside, setUnreadableAside } from './damagedItems.ts';
import type { Database, Value } from './database.ts';
import { ItemCopy } from './itemCopy.ts';
import { closeItems, forgetDamaged, isCopyDue, openItems } from './databaseFiles.ts';
import { keepReserve, withReserve } from './reserve.ts';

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

const hourMs = 3_600_000;

/** The database of all items. What is deleted or taken back stays so: there is room for it, and the copy hears of it. */
export class ItemDatabase {
  /** Absent once it is closed: what still goes on then is forgotten. */
  #items?: Database;
  readonly #copy: ItemCopy;
  readonly #copying;
  /** Whether the copy is to hear of what changes now. */
  #isForGood = false;
  /** What it hears as soon as that is certain. */
  #news: Statement[] = [];

  constructor(private readonly folder: string) {
    const items = openItems(folder);
    this.#items = items;
    this.#copy = new ItemCopy(items, folder);
    if (isCopyDue(folder)) this.#copy.renew();
    keepReserve(folder);
    // Once a day, as a start does. What is damaged is left to that.
    this.#copying = setInterval(() => {
      if (isCopyDue(folder)) void this.#copy.renewApart();
    }, hourMs).unref();
  }

  /** What one item spoils for others goes well once it is set aside. */
  #despiteDamage<Result>(work: (items: Database) => Result): Result | undefined {
    const items = this.#items;
    if (!items) return undefined;
    try {
      return work(items);
    } catch (failure) {
      const isSpoilt = String(failure).includes('malformed JSON');
      if (!isSpoilt || !setUnreadableAside(items)) throw failure;
      return work(items);
    }
  }

  all<Row>(...statement: Statement): Row[] {
    return this.#despiteDamage((items) => items.all<Row>(...statement)) ?? [];
  }

  #run(...statement: Statement): number {
    const changes = this.#despiteDamage((items) => items.run(...statement)) ?? 0;
    if (this.#isForGood) this.#news.push(statement);
    if (this.#isForGood && !this.#items?.isInTransaction) this.#tellNews();
    return changes;
  }

  #tellNews() {
    const news = this.#news.splice(0);
    if (news.length === 0) return;
    this.#copy.tell((copy) => copy.together(() => news.forEach((each) => copy.run(...each))));
  }

  /** Writes an item of that kind. */
  write(kind: string, ...statement: Statement) {
    if (access.has(kind)) this.withCopy(() => this.#run(...statement));
    else this.#run(...statement);
  }

  /** Deletes items of that kind. */
  delete(kind: string, ...statement: Statement) {
    if (access.has(kind)) this.withCopy(() => this.#run(...statement));
    else this.withReserve(() => this.#run(...statement));
  }

  /** Deletes items from the copy, too, whatever their kind. Gives how many there were in one of them. */
  deleteEverywhere(...statement: Statement): number {
    const changes = this.withReserve(() => this.#run(...statement));
    return changes || (this.#copy.tell((copy) => copy.run(...statement)) ?? 0);
  }

  /** What makes it faster to find something, unless the disk is full. */
  makeIndex(sql: string) {
    try {
      this.#items?.once(sql);
    } catch {
      // Everything is found without it, too.
    }
  }

  setAside(condition: string, ...values: Value[]) {
    if (this.#items) setAside(this.#items, condition, ...values);
  }

  /** Does all of it or nothing. */
  together<Result>(work: () => Result): Result {
    if (!this.#items || this.#items.isInTransaction) return work();
    try {
      const result = this.#items.together(work);
      this.#tellNews();
      return result;
    } finally {
      // What has failed is no news.
      this.#news = [];
    }
  }

  /** Does what has to go well on a full disk, too: to delete something takes room before it gives some back. */
  withReserve<Result>(work: () => Result): Result {
    // Whoever began the transaction tries again.
    if (!this.#items || this.#items.isInTransaction) return work();
    return withReserve(this.folder, work, () => {
      this.#items?.settle();
      this.#copy.settle();
    });
  }

  /** Does what has to go well on a full disk, and what no copy may bring back. */
  withCopy<Result>(work: () => Result): Result {
    const wasForGood = this.#isForGood;
    this.#isForGood = true;
    try {
      return this.withReserve(work);
    } finally {
      this.#isForGood = wasForGood;
    }
  }

  /** Nothing of what was deleted everywhere is left in the folder. */
  settle() {
    if (!this.#items) return;
    this.#items.settle();
    this.#copy.tell((copy) => copy.settle());
    forgetDamaged(this.folder);
  }

  close() {
    if (!this.#items) return;
    clearInterval(this.#copying);
    this.#copy.close();
    closeItems(this.#items, this.folder);
    this.#items = undefined;
  }
}
