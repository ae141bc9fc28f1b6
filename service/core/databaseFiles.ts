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

/** SQL condition for items whose changes the search index has to follow. */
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
const copyIn = (folder: string) => join(folder, 'vorlane.copy.db');
/**
 * Returns the path of an empty file that is written when the database is closed without damage. The next start then
 * need not check the whole database.
 */
const undamagedMarkIn = (folder: string) => join(folder, 'vorlane.sound');
const asideOf = (file: string) => `${file}.damaged`;

/** Returns the path of the search index. It can be created again at any time. */
export const searchIn = (folder: string) => join(folder, 'search.db');

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

/**
 * Closes a database after writing all changes to its one file. `close` alone ignores a full disk, and may leave changes
 * in a second file that isn't moved with the first.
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
 * Opens a database. Returns undefined if the file is missing or damaged, and renames a damaged file. Unless the file is
 * trusted, checks all of it, which takes a while.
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

/** Opens the database with all items. If its file is lost or damaged, the copy takes its place. */
export function openItems(folder: string): Database {
  const file = fileIn(folder);
  const copy = copyIn(folder);
  // If a new copy is due, it will be made from this file, so check the file first.
  const isTrusted = existsSync(undamagedMarkIn(folder)) && !isCopyDue(folder);
  rmSync(undamagedMarkIn(folder), { force: true });
  const database = openWhole(file, isTrusted);
  if (database) return database;
  removeDatabase(searchIn(folder));
  const madeAt = new Date(copyMadeAt(folder)).toLocaleString();
  const whole = openWhole(copy);
  if (whole) {
    whole.run(skipNumbers);
    closeWhole(whole);
    moveIntoPlace(copy, folder, file);
    console.warn(`The database was replaced by its copy of ${madeAt}. Later changes are lost`);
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
 * The offset of SQLite's `user_version` in the file. It holds the time at which the copy was made. The file's own time
 * doesn't show that, because deletions change the copy later.
 */
const ownNumberAt = 60;
const minuteMs = 60_000;

/** Returns when the copy was made, in milliseconds since the epoch, or 0 if there is none. */
function copyMadeAt(folder: string) {
  if (!isThere(copyIn(folder))) return 0;
  const minute = Buffer.alloc(4);
  const copy = openSync(copyIn(folder), 'r');
  readSync(copy, minute, 0, minute.length, ownNumberAt);
  closeSync(copy);
  return minute.readUInt32BE() * minuteMs;
}

/** Whether the copy is missing, or was made more than a day ago. */
export const isCopyDue = (folder: string) => Math.abs(Date.now() - copyMadeAt(folder)) > dayMs;

const arrivingIn = (folder: string) => `${copyIn(folder)}.new`;

const stamp = (database: Database, now: number) =>
  database.run(`PRAGMA user_version = ${Math.floor(now / minuteMs)}`);

/** Copies the database file and checks the copy. During this time, nothing may write to the file. */
export function prepareCopy({ folder, now }: { folder: string; now: number }) {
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

export type Work = (copy: Database) => unknown;

/**
 * Replaces the former copy by the prepared one. Before that, repeats the deletions in it that were made during its
 * preparation.
 */
export async function placeCopy(folder: string, takeWork: () => Work[]) {
  // While the former copy is open, replacing it removes only its name. Its disk space is freed when it is closed, which
  // takes a while, but doesn't block the service.
  const former = await open(copyIn(folder)).catch(() => undefined);
  try {
    const missed = takeWork();
    if (missed.length > 0) {
      const database = new Database(arrivingIn(folder), schema);
      missed.forEach((work) => work(database));
      closeWhole(database);
    }
    moveIntoPlace(arrivingIn(folder), folder, copyIn(folder));
  } finally {
    await former?.close();
  }
}

export const dropPreparedCopy = (folder: string) => removeDatabase(arrivingIn(folder));

/** Creates a new copy of the database. The former copy stays until the new one is complete. */
export function copyItems(database: Database, folder: string) {
  const arriving = arrivingIn(folder);
  // A process that was killed may have left an incomplete copy.
  removeDatabase(arriving);
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    stamp(database, Date.now());
    database.run('VACUUM INTO ?', arriving);
    moveIntoPlace(arriving, folder, copyIn(folder));
  } catch (failure) {
    removeDatabase(arriving);
    console.warn(`The database could not be copied: ${String(failure)}`);
  }
}

/** Opens the copy, so that deletions can be applied to it, too. Returns undefined if there is no copy. */
export const openCopy = (folder: string) =>
  isThere(copyIn(folder)) ? new Database(copyIn(folder), schema) : undefined;

export const removeCopy = (folder: string) => removeDatabase(copyIn(folder));

/** Deletes the damaged files that were set aside, because a user's data can't be deleted from them separately. */
export function forgetDamaged(folder: string) {
  for (const file of [copyIn(folder), fileIn(folder)]) removeDatabase(asideOf(file));
}
