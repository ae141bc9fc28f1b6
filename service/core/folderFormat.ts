import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { flushFile, flushFolder } from './flush.ts';

/**
 * The number of the format in which this version stores its data. After a change of the format, raise the number, and
 * convert older data in `changeOlderItems`.
 */
const knownFormat = 3;

const fileIn = (folder: string) => join(folder, 'format');

/** Returns the format of the data in a folder, or 0 if the folder is new or was filled by an early version. */
const formatOf = (folder: string) =>
  existsSync(fileIn(folder)) ? Number(readFileSync(fileIn(folder), 'utf8')) : 0;

/** Thrown if only another version of Vorlane can read the data. */
export class FolderOfOtherVersion extends Error {}

/**
 * Throws if this version can't read the data in the folder. Must be called before any file is opened, because the data
 * would look empty and be overwritten.
 */
export function expectKnownFormat(folder: string) {
  if (formatOf(folder) > knownFormat)
    throw new FolderOfOtherVersion(
      `The data in ${folder} belongs to a newer version of Vorlane, and only that version can read it.`,
    );
  const fileNames = existsSync(folder) ? readdirSync(folder) : [];
  if (isOlder(folder) && fileNames.some((name) => name.endsWith('.jsonl')))
    throw new FolderOfOtherVersion(
      `The data in ${folder} belongs to an earlier version of Vorlane. Delete the folder to start with new samples.`,
    );
}

/** Whether the data in the folder may have to be converted. */
export const isOlder = (folder: string) => formatOf(folder) < knownFormat;

export function noteFormat(folder: string) {
  writeFileSync(fileIn(folder), String(knownFormat));
  flushFile(fileIn(folder));
  flushFolder(folder);
}
