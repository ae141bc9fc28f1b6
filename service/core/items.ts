import { crc32 } from 'node:zlib';
import type { Item } from './item.ts';
import { put, remove, type Value, valuesOf } from './itemFile.ts';
import { asideOf } from './salvage.ts';
import { TwinFiles } from './twinFiles.ts';

export interface Change {
  change: number;
  id: string;
  owner: number;
  /** 1 where an item with the same id has changed later. */
  isOutdated: number;
}

/** Of the last deletion. It stays, so that a file that knows of it is told from one that does not. */
const deletion: Item = { kind: 'last deletion', id: '', json: 'null' };

/** Items of all kinds as JSON, the oldest first. */
export class Items {
  readonly #files: TwinFiles;
  /** Nothing is kept of them any more, whatever still goes on. */
  readonly forgotten = new Set<number>();
  #lastChange: number;
  #isClosed = false;

  constructor(folder: string) {
    this.#files = new TwinFiles(folder);
    const [last] = this.#all<{ change: number | null }>('SELECT max(change) AS change FROM items');
    this.#lastChange = last!.change ?? 0;
  }

  #all<Row>(sql: string, ...values: Value[]): Row[] {
    return this.#isClosed ? [] : this.#files.all<Row>(sql, ...values);
  }

  /** Thousands of ids come over faster as one text than row by row. */
  #ids(sql: string, ...values: Value[]): string[] {
    const [found] = this.#all<{ ids: string }>(
      `SELECT json_group_array(id) AS ids FROM (${sql})`,
      ...values,
    );
    return found ? (JSON.parse(found.ids) as string[]) : [];
  }

  #run(sql: string, ...values: Value[]) {
    if (!this.#isClosed) this.#files.run(sql, ...values);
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
    const [other] = this.#files.allInCopy<Row>(sql, kind, id);
    if (!isWhole(other)) return this.setAside(kind, id);
    const mend = 'UPDATE items SET checksum = ?, json = ? WHERE kind = ? AND id = ?';
    this.#run(mend, other!.checksum, other!.json, kind, id);
    return other!.json;
  }

  setAside(kind: string, id: string): undefined {
    const move = 'UPDATE OR REPLACE items SET kind = ? WHERE kind = ? AND id = ?';
    this.#run(move, asideOf(kind), kind, id);
    console.warn(`Damaged and set aside: ${kind} ${id}`);
  }

  write(item: Item) {
    // Also after a restart, no number comes twice.
    this.#lastChange = Math.max(this.#lastChange + 1, Date.now());
    this.#run(put, ...valuesOf(item, this.#lastChange));
  }

  /** Deletes all of them or none. */
  delete(items: { kind: string; id: string }[]) {
    this.together(() => {
      for (const { kind, id } of items) this.#run(remove, kind, id);
      this.write(deletion);
    });
  }

  /** Deletes some of what belongs to them, of whatever kind, and tells whether there was any. */
  deleteSomeOf(owner: number, most: number) {
    const sql = 'SELECT kind, id FROM items WHERE owner = ? LIMIT ?';
    const some = this.#all<{ kind: string; id: string }>(sql, owner, most);
    this.delete(some);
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
    if (this.#isClosed) return;
    this.#files.index(
      `CREATE INDEX IF NOT EXISTS "${name}" ON items (${members}) WHERE kind = '${kind}'`,
    );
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
    return this.#isClosed ? work() : this.#files.together(work);
  }

  /** Nothing of what was deleted is left in the files. */
  settle() {
    if (!this.#isClosed) this.#files.settle();
  }

  /** What still goes on then is forgotten. */
  close() {
    if (!this.#isClosed) this.#files.close();
    this.#isClosed = true;
  }
}
