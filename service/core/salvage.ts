import { crc32 } from 'node:zlib';
import type { Database } from './database.ts';
import type { Item } from './item.ts';

const aside = ' (damaged)';

/** What nobody can read is kept under another name, where it disturbs nobody. */
export const asideOf = (kind: string) => (kind.endsWith(aside) ? kind : kind + aside);

interface Row {
  place: number;
  kind: string;
  id: string;
  owner: number | null;
  change: number;
  checksum: number;
  json: string;
}

/** A damaged row may hold anything. */
const isAsWritten = ({ json, checksum }: Row) => crc32(String(json)) === checksum;

/** Looks at all of the file and at each item in it, which takes a while. */
export function isWhole(database: Database) {
  const sql = `
    SELECT * FROM items WHERE place > ? AND kind NOT LIKE '%${aside}' ORDER BY place LIMIT 100`;
  if (!database.isWhole()) return false;
  for (let rows = database.all<Row>(sql, 0); rows.length > 0;) {
    if (!rows.every(isAsWritten)) return false;
    rows = database.all<Row>(sql, rows.at(-1)!.place);
  }
  return true;
}

/** Whoever was killed between the two files has left an item in one of them: behind it, their places differ. */
function byItem(rows: Row[]): Row[][] {
  const [one, other] = rows;
  const areTwo = one && other && (one.kind !== other.kind || one.id !== other.id);
  return areTwo ? [[one], [other]] : [rows];
}

function newestOf(versions: Row[]): Item {
  const [newest] = versions
    .filter(isAsWritten)
    .sort((one, other) => Number(other.change) - Number(one.change));
  const { kind, id, owner, json } = newest ?? versions[0]!;
  return {
    kind: newest ? kind : asideOf(String(kind)),
    id: String(id),
    owner: owner ?? undefined,
    json: String(json),
  };
}

/** Nothing where the file is damaged. */
function tryToRead(database: Database, sql: string, place: number): Row[] | undefined {
  try {
    return database.all<Row>(sql, place);
  } catch {
    return undefined;
  }
}

/** So many places in a row hide nothing any more. */
const mostTried = 1000;

/** All items that can be read in one of the damaged files, the oldest first. */
export function* readableIn(databases: Database[]): Generator<Item> {
  let place = 0;
  // A damaged page may name a place that no item can have.
  for (let tried = 0; tried < mostTried && Number.isSafeInteger(place); tried += 1) {
    const answers = databases.map((database) =>
      tryToRead(database, 'SELECT place FROM items WHERE place > ? ORDER BY place LIMIT 1', place),
    );
    if (answers.every((rows) => rows?.length === 0)) return;
    const next = answers.flatMap((rows) => rows ?? []).map((row) => Number(row.place));
    // What a damaged page holds is found by trying only.
    place = next.length > 0 ? Math.max(place + 1, Math.min(...next)) : place + 1;
    const rows = databases.flatMap(
      (database) => tryToRead(database, 'SELECT * FROM items WHERE place = ?', place) ?? [],
    );
    if (rows.length === 0) continue;
    tried = 0;
    for (const versions of byItem(rows)) yield newestOf(versions);
  }
}
