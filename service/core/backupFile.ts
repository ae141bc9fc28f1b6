import { close, closeSync, copyFileSync, openSync, readSync } from 'node:fs';
import { Database, removeDatabase } from './database.ts';
import {
  backupIn,
  closeForMove,
  hasContent,
  itemSchema,
  itemsIn,
  moveIntoPlace,
} from './databaseFiles.ts';
import { dayMs } from './days.ts';
import { flushFile } from './flush.ts';

/** Returns the path of a new backup, which replaces the old one when it is complete. */
const newBackupIn = (folder: string) => `${backupIn(folder)}.new`;

/**
 * The offset of `user_version` in a SQLite file. In the backup, this field holds the time at which the backup was made,
 * in minutes since the epoch.
 */
const userVersionOffset = 60;
const minuteMs = 60_000;

const setMadeAt = (database: Database, now: number) =>
  database.run(`PRAGMA user_version = ${Math.floor(now / minuteMs)}`);

/** Returns when the backup was made, in milliseconds since the epoch, or 0 if there is none. */
export function backupMadeAt(folder: string) {
  if (!hasContent(backupIn(folder))) return 0;
  const minute = Buffer.alloc(4);
  const backup = openSync(backupIn(folder), 'r');
  readSync(backup, minute, 0, minute.length, userVersionOffset);
  closeSync(backup);
  return minute.readUInt32BE() * minuteMs;
}

/** Whether the backup is missing, or was made more than a day ago. */
export const isBackupDue = (folder: string) => Math.abs(Date.now() - backupMadeAt(folder)) > dayMs;

/** Replaces the backup by a new one. The old backup stays until the new one is complete. */
export function makeBackup(database: Database, folder: string) {
  const newBackup = newBackupIn(folder);
  // A process that was killed may have left an incomplete backup.
  removeDatabase(newBackup);
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    setMadeAt(database, Date.now());
    database.run('VACUUM INTO ?', newBackup);
    moveIntoPlace(newBackup, folder, backupIn(folder));
  } catch (failure) {
    removeDatabase(newBackup);
    console.warn(`The database could not be copied: ${String(failure)}`);
  }
}

/**
 * Copies the database file to a new backup, and checks the copy. During this time, nothing may write to the file. Runs
 * in a worker thread.
 */
export function prepareNewBackup({ folder, now }: { folder: string; now: number }) {
  const newBackup = newBackupIn(folder);
  removeDatabase(newBackup);
  copyFileSync(itemsIn(folder), newBackup);
  const database = new Database(newBackup, itemSchema);
  const isIntact = database.isIntact();
  setMadeAt(database, now);
  closeForMove(database);
  if (!isIntact) throw new Error('the file is damaged');
  flushFile(newBackup);
}

export type BackupChange = (backup: Database) => unknown;

/** Replaces the old backup by the prepared one, after applying the changes that were made since the copy. */
export function placePreparedBackup(folder: string, changes: BackupChange[]) {
  // Keep the old file open while it is replaced. Its disk space is then freed by `close`, without blocking the service.
  const oldFile = hasContent(backupIn(folder)) ? openSync(backupIn(folder), 'r') : undefined;
  try {
    if (changes.length > 0) {
      const database = new Database(newBackupIn(folder), itemSchema);
      for (const change of changes) change(database);
      closeForMove(database);
    }
    moveIntoPlace(newBackupIn(folder), folder, backupIn(folder));
  } finally {
    if (oldFile !== undefined) close(oldFile, () => undefined);
  }
}

export const removeNewBackup = (folder: string) => removeDatabase(newBackupIn(folder));

/** Opens the backup, so that deletions can be applied to it, too. Returns undefined if there is no backup. */
export const openBackup = (folder: string) =>
  hasContent(backupIn(folder)) ? new Database(backupIn(folder), itemSchema) : undefined;

export const removeBackup = (folder: string) => removeDatabase(backupIn(folder));
