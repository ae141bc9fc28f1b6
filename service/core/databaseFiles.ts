import { existsSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, removeDatabase } from './database.ts';
import { flushFile, flushFolder } from './flush.ts';

/** SQL condition for the items that the search index covers. */
export const ofConversations = `kind IN ('moment', 'moment_transcript')`;

export const itemSchema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS conversation_changes ON items (change, id, owner) WHERE ${ofConversations};
`;

/** Returns the path of the database with all items. */
export const itemsIn = (folder: string) => join(folder, 'vorlane.db');

/** Returns the path of the backup of all items. */
export const backupIn = (folder: string) => join(folder, 'vorlane.copy.db');

/** Returns the path of the search index. It can be created again at any time. */
export const searchIn = (folder: string) => join(folder, 'search.db');

export const hasContent = (file: string) => existsSync(file) && statSync(file).size > 0;

/**
 * Writes all changes to the database file, and closes the database. `close` alone may leave changes in a second file,
 * which would be lost when the database is moved.
 */
export function closeForMove(database: Database) {
  database.emptyLog();
  database.close();
}

/** Replaces a database file by a new one, after the new one is completely on the disk. */
export function moveIntoPlace(newFile: string, folder: string, file: string) {
  flushFile(newFile);
  removeDatabase(file);
  renameSync(newFile, file);
  flushFolder(folder);
}
