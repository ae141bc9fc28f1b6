import { existsSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { Database, removeDatabase } from './database.ts';
import type { Item } from './item.ts';

const schema = `
  CREATE TABLE IF NOT EXISTS items (
    place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, checksum INTEGER, json TEXT,
    UNIQUE (kind, id)
  );
  CREATE INDEX IF NOT EXISTS owners ON items (owner, kind, place, id);
  CREATE INDEX IF NOT EXISTS changes ON items (change, kind, id, owner);
`;

/** Bytes come over faster than a text. */
export const put = `
  INSERT INTO items (kind, id, owner, change, checksum, json) VALUES (?, ?, ?, ?, ?, CAST(? AS TEXT))
  ON CONFLICT (kind, id) DO UPDATE SET
    owner = excluded.owner, change = excluded.change, checksum = excluded.checksum, json = excluded.json
`;

export const remove = 'DELETE FROM items WHERE kind = ? AND id = ?';

export type Value = string | number | null | Uint8Array;

export function valuesOf({ kind, id, owner = null!, json }: Item, change: number): Value[] {
  const bytes = Buffer.from(json!);
  return [kind, id, owner, change, crc32(bytes), bytes];
}

export const openItems = (file: string) => new Database(file, schema);

/** So many at a time are written fast, and need little memory. */
const atOnce = 500;

/** Writes items, whose last state counts, into a new file beside the others, and gives its name. */
export function writeItems(folder: string, items: Iterable<Item>) {
  const arriving = join(folder, 'arriving.db');
  removeDatabase(arriving);
  const database = openItems(arriving);
  let change = 0;
  database.run('BEGIN');
  for (const item of items) {
    change += 1;
    if (item.json === undefined) database.run(remove, item.kind, item.id);
    else database.run(put, ...valuesOf(item, change));
    if (change % atOnce > 0) continue;
    database.run('COMMIT');
    database.run('BEGIN');
  }
  database.run('COMMIT');
  // Closing would not tell that the disk is full, and leave some of it in a file that stays behind.
  database.settle();
  database.close();
  return arriving;
}

export const mainFile = (folder: string) => join(folder, 'vorlane.db');

export const hasItems = (folder: string) => existsSync(mainFile(folder));

/** Fills a folder that has none with items. It has all of them or none. */
export function fill(folder: string, items: Iterable<Item>) {
  renameSync(writeItems(folder, items), mainFile(folder));
}
