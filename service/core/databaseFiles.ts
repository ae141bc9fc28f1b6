import {
  closeSync,
  copyFileSync,
  existsSync,
  openSync,
  readSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { open } from 'node:fs/promises';
import { join } from 'node:path';
import { canReadNumbers, setUnreadableAside, skipNumbers } from './damagedItems.ts';
import { Database, isDamage, removeDatabase } from './database.ts';
import { dayMs } from './days.ts';
import { flushFile, flushFolder } from './flush.ts';

/** SQL condition for the items that the search index covers. */
export const ofConversations = `kind IN ('moment', 'moment_transcript')`;

const schema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS conversation_changes ON items (change, id, owner) WHERE ${ofConversations};
`;

const fileIn = (folder: string) => join(folder, 'vorlane.db');
const backupIn = (folder: string) => join(folder, 'vorlane.copy.db');
/**
 * Returns the path of an empty file, which exists if the database was closed without damage. The next start then skips
 * a long check.
 */
const undamagedMarkIn = (folder: string) => join(folder, 'vorlane.sound');
const asideOf = (file: string) => `${file}.damaged`;

/** Returns the path of the search index. It can be created again at any time. */
export const searchIn = (folder: string) => join(folder, 'search.db');

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

/**
 * Writes all changes to the database file, and closes the database. `close` alone may leave changes in a second file,
 * which would be lost when the database is moved.
 */
function closeWhole(database: Database) {
  database.settle();
  database.close();
}

/** Replaces a database file by a new one, after the new one is completely on the disk. */
function moveIntoPlace(arriving: string, folder: string, file: string) {
  flushFile(arriving);
  removeDatabase(file);
  renameSync(arriving, file);
  flushFolder(folder);
}

/**
 * Opens a database, or returns undefined if its file is missing or damaged. Checks the whole file, unless the file is
 * trusted.
 */
function openWhole(file: string, isTrusted = false) {
  if (!isThere(file)) return undefined;
  try {
    const database = new Database(file, schema);
    if (isTrusted && canReadNumbers(database)) return database;
    if (database.isWhole()) {
      setUnreadableAside(database);
      return database;
    }
    database.abandon();
  } catch (failure) {
    if (!isDamage(failure)) throw failure;
  }
  for (const ending of ['-wal', ''])
    if (existsSync(file + ending)) renameSync(file + ending, asideOf(file) + ending);
  console.warn(`The database is damaged and was renamed to ${asideOf(file)}`);
  return undefined;
}

/** Opens the database with all items. If its file is lost or damaged, the backup takes its place. */
export function openItems(folder: string): Database {
  const file = fileIn(folder);
  const backup = backupIn(folder);
  // If a new backup is due, it will be made from this file, so check the file first.
  const isTrusted = existsSync(undamagedMarkIn(folder)) && !isBackupDue(folder);
  rmSync(undamagedMarkIn(folder), { force: true });
  const database = openWhole(file, isTrusted);
  if (database) return database;
  removeDatabase(searchIn(folder));
  const madeAt = new Date(backupMadeAt(folder)).toLocaleString();
  const whole = openWhole(backup);
  if (whole) {
    whole.run(skipNumbers);
    closeWhole(whole);
    moveIntoPlace(backup, folder, file);
    console.warn(`The database was replaced by its backup of ${madeAt}. Later changes are lost`);
  }
  return new Database(file, schema);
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

/**
 * The offset of `user_version` in a SQLite file. In the backup, this field holds the time at which the backup was made.
 */
const ownNumberAt = 60;
const minuteMs = 60_000;

/** Returns when the backup was made, in milliseconds since the epoch, or 0 if there is none. */
function backupMadeAt(folder: string) {
  if (!isThere(backupIn(folder))) return 0;
  const minute = Buffer.alloc(4);
  const backup = openSync(backupIn(folder), 'r');
  readSync(backup, minute, 0, minute.length, ownNumberAt);
  closeSync(backup);
  return minute.readUInt32BE() * minuteMs;
}

/** Whether the backup is missing, or was made more than a day ago. */
export const isBackupDue = (folder: string) => Math.abs(Date.now() - backupMadeAt(folder)) > dayMs;

const arrivingIn = (folder: string) => `${backupIn(folder)}.new`;

const stamp = (database: Database, now: number) =>
  database.run(`PRAGMA user_version = ${Math.floor(now / minuteMs)}`);

/** Copies the database file and checks the copy. During this time, nothing may write to the file. */
export function prepareBackup({ folder, now }: { folder: string; now: number }) {
  const arriving = arrivingIn(folder);
  removeDatabase(arriving);
  copyFileSync(fileIn(folder), arriving);
  const database = new Database(arriving, schema);
  const isWhole = database.isWhole();
  stamp(database, now);
  closeWhole(database);
  if (!isWhole) throw new Error('the file is damaged');
  flushFile(arriving);
}

export type Work = (backup: Database) => unknown;

/**
 * Replaces the old backup by the prepared one. First repeats the deletions that were made while the new backup was
 * being prepared.
 */
export async function placeBackup(folder: string, takeWork: () => Work[]) {
  // Keep the old backup open while it is replaced. Its disk space is then freed later, without blocking the service.
  const former = await open(backupIn(folder)).catch(() => undefined);
  try {
    const missed = takeWork();
    if (missed.length > 0) {
      const database = new Database(arrivingIn(folder), schema);
      missed.forEach((work) => work(database));
      closeWhole(database);
    }
    moveIntoPlace(arrivingIn(folder), folder, backupIn(folder));
  } finally {
    await former?.close();
  }
}

export const dropPreparedBackup = (folder: string) => removeDatabase(arrivingIn(folder));

/** Creates a new backup of the database. The former backup stays until the new one is complete. */
export function makeBackup(database: Database, folder: string) {
  const arriving = arrivingIn(folder);
  // A process that was killed may have left an incomplete backup.
  removeDatabase(arriving);
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    stamp(database, Date.now());
    database.run('VACUUM INTO ?', arriving);
    moveIntoPlace(arriving, folder, backupIn(folder));
  } catch (failure) {
    removeDatabase(arriving);
    console.warn(`The database could not be copied: ${String(failure)}`);
  }
}

/** Opens the backup, so that deletions can be applied to it, too. Returns undefined if there is no backup. */
export const openBackup = (folder: string) =>
  isThere(backupIn(folder)) ? new Database(backupIn(folder), schema) : undefined;

export const removeBackup = (folder: string) => removeDatabase(backupIn(folder));

/** Deletes the damaged files that were set aside, because a user's data can't be deleted from them separately. */
export function forgetDamaged(folder: string) {
  for (const file of [backupIn(folder), fileIn(folder)]) removeDatabase(asideOf(file));
}
