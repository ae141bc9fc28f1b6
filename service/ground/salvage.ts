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

/** Nothing where the file is damaged. */
function tryToRead<Found>(database: Database, sql: string, ...values: number[]): Found[] {
  try {
    return database.all<Found>(sql, ...values);
  } catch {
    return [];
  }
}

const isAsWritten = ({ json, checksum }: Row) => crc32(json) === checksum;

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

/** All items that can be read in one of the damaged files, the oldest first. */
export function* readableIn(databases: Database[]): Generator<Item> {
  const lasts = databases.flatMap((database) =>
    tryToRead<{ last: number }>(database, 'SELECT max(place) AS last FROM items'),
  );
  const last = Math.max(0, ...lasts.map((each) => each.last));
  for (let place = 1; place <= last; place += 1) {
    const rows = databases.flatMap((database) =>
      tryToRead<Row>(database, 'SELECT * FROM items WHERE place = ?', place),
    );
    for (const versions of byItem(rows)) {
      const [newest] = versions.filter(isAsWritten).sort((one, other) => other.change - one.change);
      const found = newest ?? versions[0];
      if (!found) continue;
      const { kind, id, owner, json } = found;
      yield { kind: newest ? kind : asideOf(kind), id, owner: owner ?? undefined, json };
    }
  }
}
