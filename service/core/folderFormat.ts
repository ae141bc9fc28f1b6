import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { flushFile, flushFolder } from './flush.ts';

/** A version that keeps its things in another way gives it the next number, and lets `changeOlderItems` change the others. */
const known = 3;

const fileIn = (folder: string) => join(folder, 'format');

/** 0 where nobody has noted it: the folder is new, or an early version has filled it. */
const formatOf = (folder: string) =>
  existsSync(fileIn(folder)) ? Number(readFileSync(fileIn(folder), 'utf8')) : 0;

/** What is kept in the folder can be read by another version only. */
export class FolderOfOtherVersion extends Error {}

/** Refuses such a folder before anything in it is opened: it would look empty, and soon be. */
export function expectKnownFormat(folder: string) {
  if (formatOf(folder) > known)
    throw new FolderOfOtherVersion(
      `What is kept in ${folder} belongs to a newer version of Vorlane, which alone can read it.`,
    );
  const kept = existsSync(folder) ? readdirSync(folder) : [];
  if (isOlder(folder) && kept.some((name) => name.endsWith('.jsonl')))
    throw new FolderOfOtherVersion(
      `What is kept in ${folder} belongs to an earlier version of Vorlane. Delete it for fresh samples.`,
    );
}

/** Whether what lies in the folder may have to be changed first. */
export const isOlder = (folder: string) => formatOf(folder) < known;

export function noteFormat(folder: string) {
  writeFileSync(fileIn(folder), String(known));
  flushFile(fileIn(folder));
  flushFolder(folder);
}
