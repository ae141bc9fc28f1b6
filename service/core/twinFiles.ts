import { copyFileSync, existsSync, renameSync, rmSync, statfsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, isDamage, removeDatabase } from './database.ts';
import { mainFile, openItems, type Value, writeItems } from './itemFile.ts';
import { isWhole, readableIn } from './salvage.ts';

const otherSide = { main: 'copy', copy: 'main' } as const;
type Side = keyof typeof otherSide;
const sides: Side[] = ['main', 'copy'];

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

function hasRoomFor(file: string, folder: string) {
  const { bavail, bsize } = statfsSync(folder);
  return bavail * bsize > statSync(file).size;
}

function setAside(file: string) {
  if (!existsSync(file)) return;
  renameSync(file, `${file}.damaged`);
  removeDatabase(file);
  console.warn(`Damaged and set aside: ${file}.damaged`);
}

/** The number of the last change that the file knows of. One that cannot tell may know of any. */
function lastChangeIn(database: Database) {
  try {
    const [last] = database.all<{ change: number }>('SELECT max(change) AS change FROM items');
    return last!.change;
  } catch {
    return Infinity;
  }
}

/**
 * Two files with the same items, of which one is read. When it is lost, damaged or older than the other, it is made anew
 * from that. As long as the disk has no room for two, one takes both places.
 */
export class TwinFiles {
  readonly #files: Record<Side, string>;
  readonly #databases = {} as Record<Side, Database>;
  /** Damage that was met while nothing could be done about it. */
  #damaged?: Side;

  constructor(private readonly folder: string) {
    this.#files = { main: mainFile(folder), copy: join(folder, 'vorlane.copy.db') };
    const [main, copy] = sides.map((side) => this.#open(side));
    if (!main && !copy) this.#databases.main = openItems(this.#files.main);
    if (main && copy) this.#followNewer();
    else this.#restore(copy ? 'main' : 'copy');
  }

  /** Tells whether there is one that can be opened. */
  #open(side: Side) {
    const file = this.#files[side];
    if (!isThere(file)) return false;
    try {
      this.#databases[side] = openItems(file);
      return true;
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
      setAside(file);
      return false;
    }
  }

  /** A power cut may take more from one file than from the other, and a kill comes between the two. */
  #followNewer() {
    const [main, copy] = sides.map((side) => lastChangeIn(this.#databases[side]));
    if (main === copy) return;
    const newer = main! > copy! ? 'main' : 'copy';
    if (isWhole(this.#databases[newer])) this.#restore(otherSide[newer]);
    else this.#makeOneOfBoth();
  }

  /** Makes the file anew from the other one, which takes its place until then. */
  #restore(side: Side, isDamaged = false) {
    const file = this.#files[side];
    const old = this.#databases[side];
    const other = this.#databases[otherSide[side]];
    this.#databases[side] = other;
    if (old !== other) old?.abandon();
    try {
      if (isDamaged) setAside(file);
      removeDatabase(file);
      // Whoever was killed while copying has left one.
      rmSync(`${file}.new`, { force: true });
      if (!hasRoomFor(other.file, this.folder)) return;
      other.settle();
      copyFileSync(other.file, `${file}.new`);
      renameSync(`${file}.new`, file);
      this.#databases[side] = openItems(file);
    } catch (failure) {
      console.warn(`There is no second file of everything: ${String(failure)}`);
    }
  }

  #mend(side: Side) {
    if (isWhole(this.#databases[otherSide[side]])) this.#restore(side, true);
    else this.#makeOneOfBoth();
  }

  /** Where both are damaged, hardly ever the same is missing in both. */
  #makeOneOfBoth() {
    const { main, copy } = this.#databases;
    // The copy is written first, so what it has at a place is never the later one.
    const arriving = writeItems(this.folder, readableIn([copy, main]));
    main.abandon();
    setAside(this.#files.main);
    renameSync(arriving, this.#files.main);
    this.#databases.main = openItems(this.#files.main);
    // Only now: whoever is killed before still has it.
    this.#restore('copy', true);
  }

  #on<Result>(side: Side, work: (database: Database) => Result): Result {
    try {
      return work(this.#databases[side]);
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
      if (this.#databases.main.isInTransaction) {
        this.#damaged = side;
        throw failure;
      }
      this.#mend(side);
      return work(this.#databases[side]);
    }
  }

  all<Row>(sql: string, ...values: Value[]): Row[] {
    return this.#on('main', (database) => database.all<Row>(sql, ...values));
  }

  /** The same as the other file has it. */
  allInCopy<Row>(sql: string, ...values: Value[]): Row[] {
    return this.#on('copy', (database) => database.all<Row>(sql, ...values));
  }

  /** Makes an index where it is read. On a full disk everything is found without it, too. */
  index(sql: string) {
    try {
      this.#on('main', (database) => database.once(sql));
    } catch (failure) {
      if (isDamage(failure)) throw failure;
    }
  }

  run(sql: string, ...values: Value[]) {
    const write = () => {
      for (const side of ['copy', 'main'] as const)
        this.#on(side, (database) => database.run(sql, ...values));
    };
    try {
      this.together(write);
    } catch (failure) {
      if (!isDamage(failure) || this.#databases.main.isInTransaction) throw failure;
      // By now, that was mended.
      this.together(write);
    }
  }

  /** Does all of it or nothing. */
  together<Result>(work: () => Result): Result {
    if (this.#databases.main.isInTransaction) return work();
    const missing = sides.find((side) => this.#databases[side].file !== this.#files[side]);
    if (missing) this.#restore(missing);
    const { main, copy } = this.#databases;
    if (main === copy) return main.together(work);
    const done: Result[] = [];
    try {
      return main.together(() => {
        done.push(copy.together(work));
        return done[0]!;
      });
    } catch (failure) {
      // The disk may have had room for the change in one file only.
      if (done.length === 0 || !isWhole(copy)) throw failure;
      this.#restore('main');
      return done[0]!;
    } finally {
      const damaged = this.#damaged;
      this.#damaged = undefined;
      if (damaged) this.#mend(damaged);
    }
  }

  /** Nothing of what was deleted is left in the files. */
  settle() {
    for (const side of sides) {
      this.#on(side, (database) => database.settle());
      rmSync(`${this.#files[side]}.damaged`, { force: true });
    }
  }

  close() {
    for (const database of new Set([this.#databases.copy, this.#databases.main])) database.close();
  }
}
