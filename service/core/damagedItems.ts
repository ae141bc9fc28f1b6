import type { Database, Value } from './database.ts';

/** What nobody can read is kept under another name, where it disturbs nobody. */
const aside = ' (damaged)';

const isUnreadable = `NOT json_valid(json) AND kind NOT LIKE '%${aside}'`;

/** So many numbers may have been given to what nobody knows any more. */
const leap = 1_000_000;

/** Some of what was kept is forgotten, but no number is given twice. */
export const skipNumbers = `UPDATE items SET json = json + ${leap} WHERE kind = 'numbers'`;

/** Sets those items aside for which the condition holds. */
export function setAside(database: Database, condition: string, ...values: Value[]) {
  database.hasMetDamage = true;
  database.together(() => {
    // No item leaves such an index before its JSON was read. Whoever needs them makes them anew.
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

/** Looks at all items, and sets aside what is no JSON any more. Tells whether there was any. */
export function setUnreadableAside(database: Database) {
  const found = database.all(`SELECT place FROM items WHERE ${isUnreadable}`).length;
  if (found === 0) return false;
  database.together(() => {
    setAside(database, isUnreadable);
    database.run(skipNumbers);
  });
  console.warn(`Damaged and set aside: ${found} items`);
  return true;
}

/** Other damage is found when somebody meets it, but by then a number would have been given twice. */
export function canReadNumbers(database: Database) {
  try {
    const sql = `SELECT id FROM items WHERE kind = 'numbers' AND NOT json_valid(json)`;
    return database.all(sql).length === 0;
  } catch {
    return false;
  }
}
