import type { Database, Value } from './database.ts';

/** SQL condition for the items that the search index covers. */
const ofConversations = `kind IN ('moment', 'moment_transcript')`;

export const itemSchema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS conversation_changes ON items (change, id, owner) WHERE ${ofConversations};
`;

/** An item as it is stored in the database. `json` is its content. */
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
  /** Is 1 if the moment or transcript with this id has changed again later, and otherwise 0. */
  isOutdated: number;
}

/** The JSON is passed as bytes, which is faster than passing a string. */
const put = `
  INSERT INTO items (kind, id, owner, change, json) VALUES (?, ?, ?, ?, CAST(? AS TEXT))
  ON CONFLICT (kind, id) DO UPDATE SET owner = excluded.owner, change = excluded.change, json = excluded.json
`;

/** Returns a text that is sorted after all ids with the given beginning. */
const endOf = (beginning: string) => `${beginning}\u{10ffff}`;

/** Reads and writes items of all kinds as JSON. Lists begin with the oldest item. */
export class Items {
  /** The ids of deleted users. Nothing more is stored for them, even if their requests are still running. */
  readonly forgotten = new Set<number>();
  #lastChange: number;

  constructor(private readonly database: Database) {
    const lastChange = `SELECT max(change) AS change FROM items INDEXED BY conversation_changes WHERE ${ofConversations}`;
    const [found] = this.database.all<{ change: number | null }>(lastChange);
    this.#lastChange = found!.change ?? 0;
  }

  /**
   * Returns the ids that a query finds. Reading thousands of ids as one JSON text is faster than reading as many rows.
   */
  #ids(sql: string, ...values: Value[]): string[] {
    const [found] = this.database.all<{ ids: string }>(
      `SELECT json_group_array(id) AS ids FROM (${sql})`,
      ...values,
    );
    return found ? (JSON.parse(found.ids) as string[]) : [];
  }

  /** Returns the items with the given ids, in any order. Unknown ids are ignored. */
  read(kind: string, ids: string[]) {
    return this.database.all<{ id: string; json: string }>(
      'SELECT id, json FROM items WHERE kind = ? AND id IN (SELECT value FROM json_each(?))',
      kind,
      JSON.stringify(ids),
    );
  }

  write({ kind, id, owner = null!, json }: Item) {
    // The number of a change is at least the current time, so that no number is repeated after a restart.
    this.#lastChange = Math.max(this.#lastChange + 1, Date.now());
    this.database.run(put, kind, id, owner, this.#lastChange, Buffer.from(json));
  }

  /** Deletes the items with the given ids, or none of them if this fails. */
  delete(kind: string, ids: string[]) {
    const sql = 'DELETE FROM items WHERE kind = ? AND id IN (SELECT value FROM json_each(?))';
    this.database.run(sql, kind, JSON.stringify(ids));
  }

  /** Deletes the items whose ids begin with the given text. */
  deleteUnder(kind: string, beginning: string) {
    const sql = 'DELETE FROM items WHERE kind = ? AND id >= ? AND id < ?';
    this.database.run(sql, kind, beginning, endOf(beginning));
  }

  /** Deletes up to `most` items of a user, whatever their kind. Returns whether any were deleted. */
  deleteSomeOf(owner: number, most: number) {
    const some = 'SELECT place FROM items WHERE owner = ? LIMIT ?';
    const sql = `DELETE FROM items WHERE place IN (${some})`;
    return this.database.run(sql, owner, most) > 0;
  }

  idsOf(kind: string, owner?: number): string[] {
    return owner === undefined
      ? this.#ids('SELECT id FROM items WHERE kind = ? ORDER BY place', kind)
      : this.#ids('SELECT id FROM items WHERE owner = ? AND kind = ? ORDER BY place', owner, kind);
  }

  /** Returns the ids that begin with the given text. */
  idsUnder(kind: string, beginning: string): string[] {
    const sql = 'SELECT id FROM items WHERE kind = ? AND id >= ? AND id < ? ORDER BY place';
    return this.#ids(sql, kind, beginning, endOf(beginning));
  }

  /**
   * Returns the ids of the items that have the given value at a path in their JSON. Creates an index at the first call
   * for each path.
   */
  idsWith(kind: string, path: string, value: Value): string[] {
    const member = `json ->> '$.${path}'`;
    this.#makeSearchable(`${kind} by ${path}`, member, kind);
    const sql = `SELECT id FROM items WHERE kind = '${kind}' AND ${member} IS ? ORDER BY place`;
    return this.#ids(sql, value);
  }

  /**
   * Returns the ids of a user's items, sorted by the time at a path in their JSON, the latest first. Times are compared
   * without their `Z`, because "00Z" would be sorted after "00.5Z".
   */
  idsByTime(kind: string, owner: number, path: string, from = '', until = '~'): string[] {
    const time = `rtrim(json ->> '$.${path}', 'Z')`;
    this.#makeSearchable(`${kind} by time of ${path}`, `owner, ${time} DESC, place, id`, kind);
    const sql = `
      SELECT id FROM items WHERE kind = '${kind}' AND owner = ? AND ${time} BETWEEN ? AND ?
      ORDER BY ${time} DESC, place`;
    return this.#ids(sql, owner, from, until);
  }

  #makeSearchable(name: string, members: string, kind: string) {
    try {
      this.database.run(
        `CREATE INDEX IF NOT EXISTS "${name}" ON items (${members}) WHERE kind = '${kind}'`,
      );
    } catch {
      // The disk may be full. The query also works without the index.
    }
  }

  /** Returns the changes of moments and transcripts after the given change, the earliest first. */
  changesSince(change: number, most: number): Change[] {
    const sql = `
      SELECT change, id, owner, EXISTS (
        SELECT 1 FROM items AS later WHERE later.${ofConversations} AND later.id = items.id AND later.change > items.change
      ) AS isOutdated FROM items INDEXED BY conversation_changes
      WHERE change > ? AND ${ofConversations} ORDER BY change LIMIT ?`;
    return this.database.all<Change>(sql, change, most);
  }
}
