import { appendFileSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { isLackOfRoom } from './database.ts';

/** Enough to delete the longest conversation: it is overwritten before it goes. */
const length = 2 * 1024 * 1024;
/** What does not fit whole, a disk may leave out whole. */
const piece = Buffer.alloc(64 * 1024);

const fileIn = (folder: string) => join(folder, 'vorlane.reserve');

/** Keeps some room on the disk, as much as there is. */
export function keepReserve(folder: string) {
  const file = fileIn(folder);
  const sizeOf = () => statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  try {
    while (sizeOf() < length) appendFileSync(file, piece);
  } catch {
    // What found room stays.
  }
}

/** Leaves that room to whoever needs it now. */
export function spendReserve(folder: string) {
  rmSync(fileIn(folder), { force: true });
}

/** Does the work, with that room where there is no other. Afterwards, `settle` gives back what was freed. */
export function withReserve<Result>(
  folder: string,
  work: () => Result,
  settle: () => void,
): Result {
  try {
    return work();
  } catch (failure) {
    if (!isLackOfRoom(failure)) throw failure;
    spendReserve(folder);
    try {
      return work();
    } finally {
      try {
        settle();
      } catch {
        // The reserve takes what room there is.
      }
      keepReserve(folder);
    }
  }
}
