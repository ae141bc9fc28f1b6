import type { Database, Value } from './database.ts';

/** Ending that marks the `kind` of unreadable items. No query finds items with this ending. */
const aside = ' (damaged)';

const isUnreadable = `NOT json_valid(json) AND kind NOT LIKE '%${aside}'`;

/**
 * If the database is damaged, the latest ids may be unknown. New ids skip this many numbers, so that no id is used
 * twice.
 */
const leap = 1_000_000;

/** Raises the counters for new ids. Needed when data was lost, so that no id is used twice. */
export const skipNumbers = `UPDATE items SET json = json + ${leap} WHERE kind = 'numbers'`;

/** Sets the items aside that match an SQL condition: they stay in the database, but no query finds them. */
export function setAside(database: Database, condition: string, ...values: Value[]) {
  database.hasMetDamage = true;
  database.transact(() => {
    // SQLite can't change an item with damaged JSON while an index uses this JSON, so delete these indexes. They are
    // created again when they are needed.
    const indexes = `SELECT name FROM sqlite_schema WHERE type = 'index' AND sql LIKE '%json ->> %'`;
    for (const { name } of database.all<{ name: string }>(indexes))
      database.run(`DROP INDEX "${name}"`);
    database.forgetOnce();
    database.run(
      `UPDATE OR REPLACE items SET kind = kind || '${aside}' WHERE ${condition}`,
      ...values,
    );
  });
}

/** Sets all items aside whose JSON is invalid. Returns whether there were any. */
export function setUnreadableAside(database: Database) {
  const found = database.all(`SELECT place FROM items WHERE ${isUnreadable}`).length;
  if (found === 0) return false;
  database.transact(() => {
    setAside(database, isUnreadable);
    database.run(skipNumbers);
  });
  console.warn(`${found} items are damaged and were set aside`);
  return true;
}

/** Whether the counters for new ids can be read. Without the counters, an id could be used twice. */
export function canReadNumbers(database: Database) {
  try {
    const sql = `SELECT id FROM items WHERE kind = 'numbers' AND NOT json_valid(json)`;
    return database.all(sql).length === 0;
  } catch {
    return false;
  }
}
