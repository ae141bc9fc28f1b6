import type { Value } from './database.ts';
import type { ItemDatabase } from './itemDatabase.ts';
import { ofConversations } from './databaseFiles.ts';

/** Something that the service keeps, as JSON. */
interface Item {
  kind: string;
  id: string;
  owner?: number;
  json: string;
}

export interface Change {
  change: number;
  id: string;
  owner: number;
  /** 1 where an item with the same id has changed later. */
  isOutdated: number;
}

/** Bytes come over faster than a text. */
const put = `
  INSERT INTO items (kind, id, owner, change, json) VALUES (?, ?, ?, ?, CAST(? AS TEXT))
  ON CONFLICT (kind, id) DO UPDATE SET owner = excluded.owner, change = excluded.change, json = excluded.json
`;

/** Comes after all ids that begin so. */
const endOf = (beginning: string) => `${beginning}\u{10ffff}`;

/** Items of all kinds as JSON, the oldest first. */
export class Items {
  /** Nothing is kept of them any more, whatever still goes on. */
  readonly forgotten = new Set<number>();
  #lastChange: number;

  constructor(private readonly database: ItemDatabase) {
    const lastChange = `SELECT max(change) AS change FROM items INDEXED BY conversation_changes WHERE ${ofConversations}`;
    const [found] = this.database.all<{ change: number | null }>(lastChange);
    this.#lastChange = found!.change ?? 0;
  }

  /** Thousands of ids come over faster as one text than row by row. */
  #ids(sql: string, ...values: Value[]): string[] {
    const [found] = this.database.all<{ ids: string }>(
      `SELECT json_group_array(id) AS ids FROM (${sql})`,
      ...values,
    );
    return found ? (JSON.parse(found.ids) as string[]) : [];
  }

  /** Those of the ids that there are, in any order. */
  read(kind: string, ids: string[]) {
    return this.database.all<{ id: string; json: string }>(
      'SELECT id, json FROM items WHERE kind = ? AND id IN (SELECT value FROM json_each(?))',
      kind,
      JSON.stringify(ids),
    );
  }

  setAside(kind: string, id: string) {
    this.database.setAside('kind = ? AND id = ?', kind, id);
    console.warn(`Damaged and set aside: ${kind} ${id}`);
  }

  write({ kind, id, owner = null!, json }: Item) {
    // Also after a restart, no number comes twice.
    this.#lastChange = Math.max(this.#lastChange + 1, Date.now());
    this.database.write(kind, put, kind, id, owner, this.#lastChange, Buffer.from(json));
  }

  /** Deletes all of them or none. */
  delete(kind: string, ids: string[]) {
    const sql = 'DELETE FROM items WHERE kind = ? AND id IN (SELECT value FROM json_each(?))';
    this.database.delete(kind, sql, kind, JSON.stringify(ids));
  }

  /** Deletes the items whose ids begin so. */
  deleteUnder(kind: string, beginning: string) {
    const sql = 'DELETE FROM items WHERE kind = ? AND id >= ? AND id < ?';
    this.database.delete(kind, sql, kind, beginning, endOf(beginning));
  }

  /** Deletes some of what belongs to them, of whatever kind, and tells whether there was any. */
  deleteSomeOf(owner: number, most: number) {
    const some = 'SELECT place FROM items WHERE owner = ? LIMIT ?';
    const sql = `DELETE FROM items WHERE place IN (${some})`;
    return this.database.deleteEverywhere(sql, owner, most) > 0;
  }

  idsOf(kind: string, owner?: number): string[] {
    return owner === undefined
      ? this.#ids('SELECT id FROM items WHERE kind = ? ORDER BY place', kind)
      : this.#ids('SELECT id FROM items WHERE owner = ? AND kind = ? ORDER BY place', owner, kind);
  }

  /** The items whose ids begin so. */
  idsUnder(kind: string, beginning: string): string[] {
    const sql = 'SELECT id FROM items WHERE kind = ? AND id >= ? AND id < ? ORDER BY place';
    return this.#ids(sql, kind, beginning, endOf(beginning));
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
    this.database.makeIndex(
      `CREATE INDEX IF NOT EXISTS "${name}" ON items (${members}) WHERE kind = '${kind}'`,
    );
  }

  /** Which conversations have changed since, the earliest first. */
  changesSince(change: number, most: number): Change[] {
    const sql = `
      SELECT change, id, owner, EXISTS (
        SELECT 1 FROM items AS later WHERE later.${ofConversations} AND later.id = items.id AND later.change > items.change
      ) AS isOutdated FROM items INDEXED BY conversation_changes
      WHERE change > ? AND ${ofConversations} ORDER BY change LIMIT ?`;
    return this.database.all<Change>(sql, change, most);
  }

  /** Everything there is, one after the other. */
  *everything(): Generator<[id: string, json: string]> {
    interface Row {
      place: number;
      id: string;
      json: string;
    }
    const sql = 'SELECT place, id, json FROM items WHERE place > ? ORDER BY place LIMIT 100';
    for (let rows = this.database.all<Row>(sql, 0); rows.length > 0;) {
      for (const { id, json } of rows) yield [id, json];
      rows = this.database.all<Row>(sql, rows.at(-1)!.place);
    }
  }
}
