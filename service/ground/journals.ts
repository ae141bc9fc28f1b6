import { closeSync, mkdirSync, openSync, readdirSync, readSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { Items } from './items.ts';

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

/** The last entry of an item is the one that counts. */
function takeOver(items: Items, folder: string, journal: string) {
  const kind = journal.slice(0, -ending.length);
  let damaged = 0;
  for (const line of linesOf(join(folder, journal))) {
    if (!line) continue;
    const entry = entryIn(line);
    if (!entry) {
      damaged += 1;
      items.write(`${kind} (damaged)`, String(damaged), undefined, JSON.stringify(line));
      continue;
    }
    const [id, json] = entry;
    const { uid } = Object(json) as { uid?: number };
    if (json === undefined) items.delete(kind, id);
    else items.write(kind, id, uid, JSON.stringify(json));
  }
  if (damaged > 0) console.warn(`Damaged and set aside: ${damaged} entries of ${kind}`);
  return damaged;
}

/** Takes over what former versions kept in journals. They stay until all of it has arrived. */
export function takeOverJournals(folder: string) {
  const journals = readdirSync(folder).filter((file) => file.endsWith(ending));
  if (journals.length === 0) return;
  const isDone = readdirSync(folder).some((file) => file.endsWith('.db'));
  const place = join(folder, 'arriving');
  rmSync(place, { recursive: true, force: true });
  if (!isDone) {
    mkdirSync(place);
    const items = new Items(place);
    for (const journal of journals) {
      const damaged = items.together(() => takeOver(items, folder, journal));
      // Which numbers were given has to be found out anew.
      if (damaged > 0 && journal === `numbers${ending}`) items.delete('numbers', 'all');
    }
    items.close();
    for (const file of readdirSync(place)) renameSync(join(place, file), join(folder, file));
    rmSync(place, { recursive: true });
  }
  for (const journal of journals) rmSync(join(folder, journal));
}
