import { copyFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { Database, isDamage, removeDatabase } from './database.ts';
import type { Item } from './item.ts';
import { readableIn } from './salvage.ts';

const schema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, checksum INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS changes ON items (change, kind, id, owner);
`;

/** Bytes come over faster than a text. */
const put = `
  INSERT INTO items (kind, id, owner, change, checksum, json) VALUES (?, ?, ?, ?, ?, CAST(? AS TEXT))
  ON CONFLICT (kind, id) DO UPDATE SET
    owner = excluded.owner, change = excluded.change, checksum = excluded.checksum, json = excluded.json
`;

const remove = 'DELETE FROM items WHERE kind = ? AND id = ?';

type Side = 'main' | 'copy';
type Value = string | number | null | Uint8Array;

export interface Change {
  change: number;
  id: string;
  owner: number;
  /** 1 where an item with the same id has changed later. */
  isOutdated: number;
}

const mainFile = (folder: string) => join(folder, 'vorlane.db');

function valuesOf({ kind, id, owner = null!, json }: Item, change: number): Value[] {
  const bytes = Buffer.from(json!);
  return [kind, id, owner, change, crc32(bytes), bytes];
}

/** So many at a time are written fast, and need little memory. */
const atOnce = 500;

/** Writes items, whose last state counts, into a new file beside the others, and gives its name. */
function writeDown(folder: string, items: Iterable<Item>) {
  const arriving = join(folder, 'arriving.db');
  removeDatabase(arriving);
  const database = new Database(arriving, schema);
  let change = 0;
  database.run('BEGIN');
  for (const item of items) {
    change += 1;
    if (item.json === undefined) database.run(remove, item.kind, item.id);
    else database.run(put, ...valuesOf(item, change));
    if (change % atOnce > 0) continue;
    database.run('COMMIT');
    database.run('BEGIN');
  }
  database.run('COMMIT');
  // Closing would not tell that the disk is full, and leave some of it in a file that stays behind.
  database.settle();
  database.close();
  return arriving;
}

/** Fills a folder that has none with items. It has all of them or none. */
export function fill(folder: string, items: Iterable<Item>) {
  renameSync(writeDown(folder, items), mainFile(folder));
}

export const hasItems = (folder: string) => existsSync(mainFile(folder));

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

/**
 * Items of all kinds as JSON, the oldest first. They are written into two files, of which one is read: when it is lost or
 * damaged, the other takes its place.
 */
export class Items {
  readonly #files: Record<Side, string>;
  readonly #databases = {} as Record<Side, Database>;
  readonly #searchable = new Set<string>();
  /** Nothing is kept of them any more, whatever still goes on. */
  readonly forgotten = new Set<number>();
  #lastChange: number;
  #isClosed = false;

  constructor(private readonly folder: string) {
    this.#files = { main: mainFile(folder), copy: join(folder, 'vorlane.copy.db') };
    const main = this.#open('main');
    const copy = this.#open('copy');
    if (!main && !copy) this.#databases.main = new Database(this.#files.main, schema);
    if (!main && copy) this.#restore('main');
    if (!copy) this.#restore('copy');
    const [last] = this.#all<{ change: number | null }>('SELECT max(change) AS change FROM items');
    this.#lastChange = last!.change ?? 0;
  }

  /** Nothing where the file is lost, empty or unreadable. */
  #open(side: Side) {
    const file = this.#files[side];
    if (!isThere(file)) return undefined;
    try {
      this.#databases[side] = new Database(file, schema);
      return this.#databases[side];
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
      this.#setFileAside(file);
      return undefined;
    }
  }

  #setFileAside(file: string) {
    renameSync(file, `${file}.damaged`);
    removeDatabase(file);
    console.warn(`Damaged and set aside: ${file}.damaged`);
  }

  /** Makes the file anew from the other one. */
  #restore(side: Side) {
    const file = this.#files[side];
    const other = this.#databases[side === 'main' ? 'copy' : 'main'];
    other.settle();
    copyFileSync(other.file, `${file}.new`);
    removeDatabase(file);
    renameSync(`${file}.new`, file);
    this.#databases[side] = new Database(file, schema);
    this.#searchable.clear();
  }

  #on<Result>(side: Side, work: (database: Database) => Result): Result {
    const database = this.#databases[side];
    try {
      return work(database);
    } catch (failure) {
      if (!isDamage(failure) || database.isInTransaction) throw failure;
      if (this.#databases[side === 'main' ? 'copy' : 'main'].isWhole()) {
        database.abandon();
        this.#setFileAside(database.file);
        this.#restore(side);
      } else this.#makeOneOfBoth();
      return work(this.#databases[side]);
    }
  }

  /** Where both are damaged, hardly ever the same is missing in both. */
  #makeOneOfBoth() {
    const { main, copy } = this.#databases;
    // The copy is written first, so what it has at a place is never the later one.
    const arriving = writeDown(this.folder, readableIn([copy, main]));
    main.abandon();
    this.#setFileAside(main.file);
    renameSync(arriving, main.file);
    this.#databases.main = new Database(main.file, schema);
    // Only now: whoever is killed before still has it.
    copy.abandon();
    this.#setFileAside(copy.file);
    this.#restore('copy');
  }

  #all<Row>(sql: string, ...values: Value[]): Row[] {
    if (this.#isClosed) return [];
    return this.#on('main', (database) => database.all<Row>(sql, ...values));
  }

  /** Thousands of ids come over faster as one text than row by row. */
  #ids(sql: string, ...values: Value[]): string[] {
    const [found] = this.#all<{ ids: string }>(
      `SELECT json_group_array(id) AS ids FROM (${sql})`,
      ...values,
    );
    return found ? (JSON.parse(found.ids) as string[]) : [];
  }

  /** The copy goes first: what a full disk keeps from the file that is read is not there. */
  #run(sql: string, ...values: Value[]) {
    if (this.#isClosed) return;
    for (const side of ['copy', 'main'] as const)
      this.#on(side, (database) => database.run(sql, ...values));
  }

  read(kind: string, id: string): string | undefined {
    const sql = 'SELECT checksum, json FROM items WHERE kind = ? AND id = ?';
    const isWhole = (row?: Row) => row !== undefined && crc32(row.json) === row.checksum;
    interface Row {
      checksum: number;
      json: string;
    }
    const [row] = this.#all<Row>(sql, kind, id);
    if (!row || isWhole(row)) return row?.json;
    const [other] = this.#on('copy', (database) => database.all<Row>(sql, kind, id));
    if (!isWhole(other)) return this.setAside(kind, id);
    const mend = 'UPDATE items SET checksum = ?, json = ? WHERE kind = ? AND id = ?';
    this.#run(mend, other!.checksum, other!.json, kind, id);
    return other!.json;
  }

  /** Keeps what nobody can read where it disturbs nobody. */
  setAside(kind: string, id: string): undefined {
    const aside = `${kind} (damaged)`;
    this.#run('UPDATE OR REPLACE items SET kind = ? WHERE kind = ? AND id = ?', aside, kind, id);
    console.warn(`Damaged and set aside: ${kind} ${id}`);
  }

  write(item: Item) {
    // Also after a restart, no number comes twice.
    this.#lastChange = Math.max(this.#lastChange + 1, Date.now());
    this.#run(put, ...valuesOf(item, this.#lastChange));
  }

  delete(kind: string, id: string) {
    this.#run(remove, kind, id);
  }

  /** Deletes some of what belongs to them, of whatever kind, and tells whether there was any. */
  deleteSomeOf(owner: number, most: number) {
    const sql = 'SELECT kind, id FROM items WHERE owner = ? LIMIT ?';
    const some = this.#all<{ kind: string; id: string }>(sql, owner, most);
    this.together(() => some.forEach(({ kind, id }) => this.delete(kind, id)));
    // What a kill or a full disk kept from the file that is read may still lie in the copy.
    if (some.length === 0) this.#run('DELETE FROM items WHERE owner = ?', owner);
    return some.length > 0;
  }

  idsOf(kind: string, owner?: number): string[] {
    return owner === undefined
      ? this.#ids('SELECT id FROM items WHERE kind = ? ORDER BY place', kind)
      : this.#ids('SELECT id FROM items WHERE owner = ? AND kind = ? ORDER BY place', owner, kind);
  }

  /** The items whose ids begin so. */
  idsUnder(kind: string, beginning: string): string[] {
    const sql = 'SELECT id FROM items WHERE kind = ? AND id >= ? AND id < ? ORDER BY place';
    const end = `${beginning}\u{10ffff}`;
    return this.#ids(sql, kind, beginning, end);
  }

  /** The items that hold the value at this path. The first who looks for such a value makes it easy to find. */
  idsWith(kind: string, path: string, value: Value): string[] {
    const member = `json ->> '$.${path}'`;
    this.#makeSearchable(`${kind} by ${path}`, member, kind);
    const sql = `SELECT id FROM items WHERE kind = '${kind}' AND ${member} IS ? ORDER BY place`;
    return this.#ids(sql, value);
  }

  /** What belongs to them, the latest first, by the time at this path. Times are looked for without their "Z". */
  idsByTime(kind: string, owner: number, path: string, from = '', until = '~'): string[] {
    const time = `rtrim(json ->> '$.${path}', 'Z')`;
    this.#makeSearchable(`${kind} by time of ${path}`, `owner, ${time} DESC, place, id`, kind);
    const sql = `
      SELECT id FROM items WHERE kind = '${kind}' AND owner = ? AND ${time} BETWEEN ? AND ?
      ORDER BY ${time} DESC, place`;
    return this.#ids(sql, owner, from, until);
  }

  #makeSearchable(name: string, members: string, kind: string) {
    if (this.#isClosed || this.#searchable.has(name)) return;
    const index = `CREATE INDEX IF NOT EXISTS "${name}" ON items (${members}) WHERE kind = '${kind}'`;
    this.#on('main', (database) => database.run(index));
    this.#searchable.add(name);
  }

  /** What has changed since, the earliest first. */
  changesSince(change: number, kinds: string[], most: number): Change[] {
    const among = `IN (${kinds.map((kind) => `'${kind}'`).join()})`;
    const sql = `
      SELECT change, id, owner, EXISTS (
        SELECT 1 FROM items AS later WHERE later.kind ${among} AND later.id = items.id AND later.change > items.change
      ) AS isOutdated FROM items INDEXED BY changes WHERE change > ? AND kind ${among} ORDER BY change LIMIT ?`;
    return this.#all<Change>(sql, change, most);
  }

  /** Everything there is, one after the other. */
  *everything(): Generator<[id: string, json: string]> {
    interface Row {
      place: number;
      id: string;
      json: string;
    }
    const sql = 'SELECT place, id, json FROM items WHERE place > ? ORDER BY place LIMIT 100';
    for (let rows = this.#all<Row>(sql, 0); rows.length > 0;) {
      for (const { id, json } of rows) yield [id, json];
      rows = this.#all<Row>(sql, rows.at(-1)!.place);
    }
  }

  /** Does all of it or nothing. */
  together<Result>(work: () => Result): Result {
    const { main, copy } = this.#databases;
    return main.together(() => copy.together(work));
  }

  /** Nothing of what was deleted is left in the files. */
  settle() {
    if (this.#isClosed) return;
    for (const side of ['copy', 'main'] as const) {
      this.#on(side, (database) => database.settle());
      rmSync(`${this.#files[side]}.damaged`, { force: true });
    }
  }

  /** What still goes on then is forgotten. */
  close() {
    if (this.#isClosed) return;
    this.#isClosed = true;
    this.#databases.copy.close();
    this.#databases.main.close();
  }
}
