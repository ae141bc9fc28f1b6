import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { backupMadeAt, isBackupDue } from './backupFile.ts';
import { canReadNumbers, setUnreadableAside, skipNumbers } from './damagedItems.ts';
import { Database, isDamage, removeDatabase } from './database.ts';
import {
  backupIn,
  closeForMove,
  hasContent,
  itemSchema,
  itemsIn,
  moveIntoPlace,
  searchIn,
} from './databaseFiles.ts';

/**
 * Returns the path of an empty file, which exists if the database was closed without damage. The next start then skips
 * a long check.
 */
const undamagedMarkIn = (folder: string) => join(folder, 'vorlane.sound');

const damagedNameOf = (file: string) => `${file}.damaged`;

/** Opens the database with all items. If its file is lost or damaged, the backup takes its place. */
export function openItems(folder: string): Database {
  const file = itemsIn(folder);
  // If a new backup is due, it will be made from this file, so check the file first.
  const isTrusted = existsSync(undamagedMarkIn(folder)) && !isBackupDue(folder);
  rmSync(undamagedMarkIn(folder), { force: true });
  const database = openIntact(file, isTrusted);
  if (database) return database;
  removeDatabase(searchIn(folder));
  restoreBackup(folder);
  return new Database(file, itemSchema);
}

/**
 * Opens a database, or returns undefined if its file is missing or damaged. Checks the whole file, unless the file is
 * trusted.
 */
function openIntact(file: string, isTrusted = false) {
  if (!hasContent(file)) return undefined;
  try {
    const database = new Database(file, itemSchema);
    if (isTrusted && canReadNumbers(database)) return database;
    if (database.isIntact()) {
      setUnreadableAside(database);
      return database;
    }
    database.abandon();
  } catch (failure) {
    if (!isDamage(failure)) throw failure;
  }
  for (const ending of ['-wal', ''])
    if (existsSync(file + ending)) renameSync(file + ending, damagedNameOf(file) + ending);
  console.warn(`The database is damaged and was renamed to ${damagedNameOf(file)}`);
  return undefined;
}

/** Moves the backup to the place of the database, if there is an intact one. */
function restoreBackup(folder: string) {
  const madeAt = new Date(backupMadeAt(folder)).toLocaleString();
  const backup = openIntact(backupIn(folder));
  if (!backup) return;
  backup.run(skipNumbers);
  closeForMove(backup);
  moveIntoPlace(backupIn(folder), folder, itemsIn(folder));
  console.warn(`The database was replaced by its backup of ${madeAt}. Later changes are lost`);
}

export function closeItems(database: Database, folder: string) {
  database.close();
  if (database.hasMetDamage) return;
  try {
    writeFileSync(undamagedMarkIn(folder), '');
  } catch {
    // Without this file, only the next start takes longer.
  }
}

/** Deletes the damaged files that were renamed, because a user's data can't be deleted from them separately. */
export function deleteDamagedFiles(folder: string) {
  for (const file of [backupIn(folder), itemsIn(folder)]) removeDatabase(damagedNameOf(file));
}
