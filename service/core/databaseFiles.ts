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

const fileIn = (folder: string) => join(folder, 'vorlane.db');
const copyIn = (folder: string) => join(folder, 'vorlane.copy.db');
/** Lies there from an end without damage until the next start. */
const soundSignIn = (folder: string) => join(folder, 'vorlane.sound');
const asideOf = (file: string) => `${file}.damaged`;

/** An index of what was said, which can be made anew at any time. */
export const searchIn = (folder: string) => join(folder, 'search.db');

const isThere = (file: string) => existsSync(file) && statSync(file).size > 0;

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

/** The file that holds all items. Where it is lost or damaged, its copy takes its place. */
export function openItems(folder: string): Database {
  const file = fileIn(folder);
  const copy = copyIn(folder);
  // What becomes the copy was looked at before.
  const isTrusted = existsSync(soundSignIn(folder)) && !isCopyDue(folder);
  rmSync(soundSignIn(folder), { force: true });
  const database = openWhole(file, isTrusted);
  if (database) return database;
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

const stamp = (database: Database, now: number) =>
  database.run(`PRAGMA user_version = ${Math.floor(now / minuteMs)}`);

/** Copies the file while it rests, and looks at all of it. */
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

/** What was prepared becomes the copy, once the work is done there that others have had meanwhile. */
export async function placeCopy(folder: string, takeWork: () => Work[]) {
  // As long as it is open, only the name of the former copy goes. To free its room takes a while, and keeps nobody waiting.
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

/** Writes a copy of the file beside it. The one before stays until all of the new one is there. */
export function copyItems(database: Database, folder: string) {
  const arriving = arrivingIn(folder);
  // Whoever was killed while copying has left one.
  removeDatabase(arriving);
  try {
    if (database.all('SELECT place FROM items LIMIT 1').length === 0) return;
    stamp(database, Date.now());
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
