import { closeSync, openSync, readdirSync, readSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import type { Item } from './item.ts';
import { fill, hasItems } from './itemFile.ts';

/** Without a value, the item was deleted. */
type Entry = [id: string, json?: unknown];

const ending = '.jsonl';
const pieceLength = 4 * 1024 * 1024;

/** The lines of a file that may be longer than any text can be. */
function* linesOf(file: string) {
  const piece = Buffer.alloc(pieceLength);
  const descriptor = openSync(file, 'r');
  let begun: Buffer[] = [];
  try {
    for (let read = 1; read > 0;) {
      read = readSync(descriptor, piece);
      let start = 0;
      for (
        let end = piece.indexOf('\n');
        end >= 0 && end < read;
        end = piece.indexOf('\n', start)
      ) {
        yield Buffer.concat([...begun, piece.subarray(start, end)]).toString();
        begun = [];
        start = end + 1;
      }
      begun.push(Buffer.from(piece.subarray(start, read)));
    }
  } finally {
    closeSync(descriptor);
  }
  yield Buffer.concat(begun).toString();
}

/** Nothing for a line that is not as it was written. The first journals had no checksums. */
function entryIn(line: string) {
  const [json = '', checksum] = line.split('\t');
  if (checksum && Number(checksum) !== crc32(json)) return undefined;
  try {
    return JSON.parse(json) as Entry;
  } catch {
    return undefined;
  }
}

function* itemsIn(folder: string, journal: string): Generator<Item> {
  const kind = journal.slice(0, -ending.length);
  let damaged = 0;
  for (const line of linesOf(join(folder, journal))) {
    if (!line) continue;
    const entry = entryIn(line);
    if (entry) {
      const [id, json] = entry;
      const { uid: owner } = Object(json) as { uid?: number };
      yield { kind, id, owner, json: JSON.stringify(json) };
    } else {
      damaged += 1;
      yield { kind: `${kind} (damaged)`, id: String(damaged), json: JSON.stringify(line) };
    }
  }
  if (damaged === 0) return;
  console.warn(`Damaged and set aside: ${damaged} entries of ${kind}`);
  // Which numbers were given has to be found out anew.
  if (kind === 'numbers') yield { kind, id: 'all' };
}

/** Takes over what former versions kept in journals. They stay until all of it has arrived. */
export function takeOverJournals(folder: string) {
  const journals = readdirSync(folder).filter((file) => file.endsWith(ending));
  if (journals.length > 0 && !hasItems(folder)) {
    console.log('Taking over what an earlier version has kept');
    fill(
      folder,
      (function* () {
        for (const journal of journals) yield* itemsIn(folder, journal);
      })(),
    );
  }
  for (const journal of journals) rmSync(join(folder, journal));
}
