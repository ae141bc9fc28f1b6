import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { flushFile, flushFolder } from './flush.ts';

/** A version of the service that keeps its things in another way gives it the next number. */
const known = 2;

const fileIn = (folder: string) => join(folder, 'format');

/** What is kept in the folder can be read by another version only. */
export class FolderOfOtherVersion extends Error {}

/** Refuses such a folder before anything in it is opened: it would look empty, and soon be. */
export function expectKnownFormat(folder: string) {
  const format = existsSync(fileIn(folder)) ? Number(readFileSync(fileIn(folder), 'utf8')) : 0;
  if (format > known)
    throw new FolderOfOtherVersion(
      `What is kept in ${folder} belongs to a newer version of Vorlane, which alone can read it.`,
    );
  const kept = existsSync(folder) ? readdirSync(folder) : [];
  if (format < known && kept.some((name) => /^vorlane\.|\.jsonl$/.test(name)))
    throw new FolderOfOtherVersion(
      `What is kept in ${folder} belongs to an earlier version of Vorlane. Delete it for fresh samples.`,
    );
}

/** Whoever begins to keep things in the folder says how. */
export function noteFormat(folder: string) {
  if (existsSync(fileIn(folder)) && readFileSync(fileIn(folder), 'utf8')) return;
  writeFileSync(fileIn(folder), String(known));
  flushFile(fileIn(folder));
  flushFolder(folder);
}
