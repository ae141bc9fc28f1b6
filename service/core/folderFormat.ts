import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** A version of the service that keeps its things in another way gives it the next number, and writes that down. */
const known = 1;

/** What is kept in the folder can be read by a newer version only. */
export class FolderOfNewerVersion extends Error {}

/** Refuses such a folder before anything in it is opened: it would look empty, and soon be. */
export function expectKnownFormat(folder: string) {
  const file = join(folder, 'format');
  if (existsSync(file) && Number(readFileSync(file, 'utf8')) > known)
    throw new FolderOfNewerVersion(
      `What is kept in ${folder} belongs to a newer version of Vorlane, which alone can read it.`,
    );
}
