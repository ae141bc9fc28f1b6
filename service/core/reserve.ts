import { appendFileSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { isLackOfRoom } from './database.ts';

/**
 * Size of the reserve. It is enough to delete the longest conversation, because SQLite overwrites deleted data before
 * it frees the space.
 */
const length = 2 * 1024 * 1024;
/** On an almost full disk, one large write could fail as a whole, so the reserve is written in pieces. */
const piece = Buffer.alloc(64 * 1024);

const fileIn = (folder: string) => join(folder, 'vorlane.reserve');

/** Reserves disk space by writing a file, which is smaller if the disk is almost full. */
export function keepReserve(folder: string) {
  const file = fileIn(folder);
  const sizeOf = () => statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  try {
    while (sizeOf() < length) appendFileSync(file, piece);
  } catch {
    // The disk is full. What was written so far is kept.
  }
}

/** Frees the reserved disk space. */
export function spendReserve(folder: string) {
  rmSync(fileIn(folder), { force: true });
}

/**
 * Runs the work. If the disk is full, frees the reserved space and runs the work again. `release` is then called to free
 * the space of deleted data.
 */
export function withReserve<Result>(
  folder: string,
  work: () => Result,
  release: () => void,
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
        release();
      } catch {
        // If no space was freed, the new reserve is only smaller.
      }
      keepReserve(folder);
    }
  }
}
