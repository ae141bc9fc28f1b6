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
import { join } from 'node:path';
import { canReadNumbers, setUnreadableAside, skipNumbers } from './damagedItems.ts';
import { Database, isDamage, removeDatabase, type Value } from './database.ts';
import { dayMs } from './days.ts';
import { flushFile, flushFolder } from './flush.ts';
import { dropOutdated, isFormer } from './formerItems.ts';
import type { Item } from './item.ts';

/** What is said in conversations is read again after each change. */
export const ofConversations = `kind IN ('moment', 'moment_transcript')`;

const schema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS conversation_changes ON items (change, id, owner) WHERE ${ofConversations};
`;

/** Bytes come over faster than a text. */
export const put = `
  INSERT INTO items (kind, id, owner, change, json) VALUES (?, ?, ?, ?, CAST(? AS TEXT))
  ON CONFLICT (kind, id) DO UPDATE SET owner = excluded.owner, change = excluded.change, json = excluded.json
`;

export const valuesOf = ({ kind, id, owner = null!, json }: Item, change: number): Value[] => [
  kind,
  id,
  owner,
  change,
  Buffer.from(json!),
];

const fileIn = (folder: string) => join(folder, 'vorlane.db');
const copyIn = (folder: string) => join(folder, 'vorlane.copy.db');
/** Lies there from an end without damage until the next start. */
const soundSignIn = (folder: string) => join(folder, 'vorlane.sound');
const asideOf = (file: string) => `${file}.damaged`;

/** An index of what was said, which can be made anew at any time. */
export const searchIn = (folder: string) => join(folder, 'search.db');

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

export const hasItems = (folder: string) => isThere(fileIn(folder));

/** Closing alone would not tell that the disk is full, and leave some of it in a file that stays behind. */
function closeWhole(database: Database) {
  database.settle();
  database.close();
}

/** The name counts only once all of the file is on the disk. */
function moveIntoPlace(arriving: string, folder: string, file: string) {
  flushFile(arriving);
  removeDatabase(file);
  renameSync(arriving, file);
  flushFolder(folder);
}

/** So many at a time are written fast, and need little memory. */
const atOnce = 500;

/** Fills a folder that has none with items, whose last state counts. It has all of them or none. */
export function fill(folder: string, items: Iterable<Item>) {
  const arriving = join(folder, 'arriving.db');
  removeDatabase(arriving);
  const database = new Database(arriving, schema);
  let change = 0;
  database.run('BEGIN');
  for (const item of items) {
    change += 1;
    if (item.json === undefined)
      database.run('DELETE FROM items WHERE kind = ? AND id = ?', item.kind, item.id);
    else database.run(put, ...valuesOf(item, change));
    if (change % atOnce > 0) continue;
    database.run('COMMIT');
    database.run('BEGIN');
  }
  database.run('COMMIT');
  dropOutdated(database);
  closeWhole(database);
  moveIntoPlace(arriving, folder, fileIn(folder));
}

/** Nothing for a file that is lost or damaged. The damaged one is set aside. To look at all of it takes a while. */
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
  console.warn(`Damaged and set aside: ${asideOf(file)}`);
  return undefined;
}

/** The former version wrote everything into two files. After a power cut, the second may know of more. */
function newerOfTwins(database: Database, folder: string): Database {
  const lastChangeIn = (twin: Database) =>
    twin.all<{ change: number }>('SELECT max(change) AS change FROM items')[0]!.change;
  const twin = openWhole(copyIn(folder));
  if (!twin || lastChangeIn(twin) <= lastChangeIn(database)) {
    twin?.close();
    return database;
  }
  closeWhole(twin);
  database.close();
  moveIntoPlace(copyIn(folder), folder, fileIn(folder));
  return new Database(fileIn(folder), schema);
}

/** The file that holds all items. Where it is lost or damaged, its copy takes its place. */
export function openItems(folder: string): Database {
  const file = fileIn(folder);
  const copy = copyIn(folder);
  // What becomes the copy was looked at before.
  const isTrusted = existsSync(soundSignIn(folder)) && !isCopyDue(folder);
  rmSync(soundSignIn(folder), { force: true });
  const database = openWhole(file, isTrusted);
  if (database) return isFormer(database) ? newerOfTwins(database, folder) : database;
  removeDatabase(searchIn(folder));
  const madeAt = new Date(copyMadeAt(folder)).toLocaleString();
  const whole = openWhole(copy);
  if (whole) {
    whole.run(skipNumbers);
    closeWhole(whole);
    moveIntoPlace(copy, folder, file);
    console.warn(`Everything is as it was in the copy of ${madeAt}. What came later is missing`);
  }
  return new Database(file, schema);
}

export function closeItems(database: Database, folder: string) {
  database.close();
  if (database.hasMetDamage) return;
  try {
    writeFileSync(soundSignIn(folder), '');
  } catch {
    // The next start only takes longer.
  }
}

/** SQLite keeps a number of ours here. The time of the file won't do: the copy hears of what is taken back later. */
const ownNumberAt = 60;
const minuteMs = 60_000;

/** When the copy was made; 0 where there is none. */
function copyMadeAt(folder: string) {
  if (!isThere(copyIn(folder))) return 0;
  const minute = Buffer.alloc(4);
  const copy = openSync(copyIn(folder), 'r');
  readSync(copy, minute, 0, minute.length, ownNumberAt);
  closeSync(copy);
  return minute.readUInt32BE() * minuteMs;
}

/** Whether the copy is missing, or of another day. */
export const isCopyDue = (folder: string) => Math.abs(Date.now() - copyMadeAt(folder)) > dayMs;

const arrivingIn = (folder: string) => `${copyIn(folder)}.new`;

const stamp = (database: Database) =>
  database.run(`PRAGMA user_version = ${Math.floor(Date.now() / minuteMs)}`);

/** Copies the file while it rests, and looks at all of it. */
export function prepareCopy(folder: string) {
  const arriving = arrivingIn(folder);
  removeDatabase(arriving);
  copyFileSync(fileIn(folder), arriving);
  const database = new Database(arriving, schema);
  const isWhole = database.isWhole();
  closeWhole(database);
  if (!isWhole) throw new Error('the file is damaged');
  flushFile(arriving);
}

/** What was prepared becomes the copy, once it has heard the news. */
export function placeCopy(folder: string, hearNews: (copy: Database) => void) {
  const database = new Database(arrivingIn(folder), schema);
  hearNews(database);
  stamp(database);
  closeWhole(database);
  moveIntoPlace(arrivingIn(folder), folder, copyIn(folder));
}

export const dropPreparedCopy = (folder: string) => removeDatabase(arrivingIn(folder));

/** Writes a copy of the file beside it. The one before stays until all of the new one is there. */
export function copyItems(database: Database, folder: string) {
  const arriving = arrivingIn(folder);
  // Whoever was killed while copying has left one.
  removeDatabase(arriving);
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    stamp(database);
    database.run('VACUUM INTO ?', arriving);
    moveIntoPlace(arriving, folder, copyIn(folder));
  } catch (failure) {
    removeDatabase(arriving);
    console.warn(`There is no new copy of everything: ${String(failure)}`);
  }
}

/** The copy, to be told what was taken back since. */
export const openCopy = (folder: string) =>
  isThere(copyIn(folder)) ? new Database(copyIn(folder), schema) : undefined;

export const removeCopy = (folder: string) => removeDatabase(copyIn(folder));

/** Removes what is too damaged to delete anything from it. */
export function forgetDamaged(folder: string) {
  for (const file of [copyIn(folder), fileIn(folder)]) removeDatabase(asideOf(file));
}
