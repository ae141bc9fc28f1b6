import { existsSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, removeDatabase } from './database.ts';
import { dayMs } from './days.ts';

/** Returns the path of the daily copy of the database. */
export const copyIn = (folder: string) => join(folder, 'vorlane.copy.db');

const newCopyIn = (folder: string) => `${copyIn(folder)}.new`;

/**
 * Copies the database, unless it is empty or its copy is less than a day old. If the copying fails, the old copy stays.
 */
export function copyDaily(database: Database, folder: string) {
  const copiedAt = statSync(copyIn(folder), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (Date.now() - copiedAt < dayMs) return;
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    // A process that was killed may have left an incomplete copy.
    removeDatabase(newCopyIn(folder));
    database.run('VACUUM INTO ?', newCopyIn(folder));
    renameSync(newCopyIn(folder), copyIn(folder));
  } catch (failure) {
    // An incomplete copy would keep the disk full.
    removeDatabase(newCopyIn(folder));
    console.warn(`The database could not be copied: ${String(failure)}`);
  }
}

/** Throws if the database is lost, but not its copy. Otherwise, a new database would soon replace the copy, too. */
export function expectDatabase(file: string, folder: string) {
  const isLost = !statSync(file, { throwIfNoEntry: false })?.size;
  if (isLost && existsSync(copyIn(folder))) throw new Error(`${file} is not a database`);
}

/** Returns what users can do if the database is damaged. */
export const adviceOnDamage = (folder: string) =>
  existsSync(copyIn(folder))
    ? `The database in ${folder} is damaged. To go back to its last copy, move vorlane.db, vorlane.db-wal and search.db
out of the folder, and rename vorlane.copy.db to vorlane.db.`
    : `The database in ${folder} is damaged, and there is no copy of it.`;
