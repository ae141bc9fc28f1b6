import { limitConcurrency } from '#base/limitConcurrency.ts';
import { foldersAbove, isSameFile, looseName } from './sameName.ts';
import type { FolderScan } from './syncBridge.ts';

const looksAtOnce = 8;

interface Names {
  scan: FolderScan;
  /** Files that the computer has moved out to a cloud of its own. */
  movedOut?: readonly string[];
  /** The paths of the cloud. */
  cloud: Iterable<string>;
  /** The paths that both sides had in common. */
  known: ReadonlySet<string>;
  /** Whether something has that name for the disk. */
  exists: (path: string) => Promise<boolean>;
}

export interface MatchedNames {
  scan: FolderScan;
  /** There, but not read: too large, moved out, or left out by the project's rules. */
  leftOut: ReadonlySet<string>;
  /** Known paths of which the disk has another one in their place: they come anew, under a name that has room. */
  hidden: string[];
}

/**
 * Gives the files of the folder the names that they have in the cloud. A disk may write accents and the capitals of a
 * folder in its own way, and a scan does not name everything that is there.
 */
export async function matchNames({
  scan,
  movedOut = [],
  cloud,
  known,
  exists,
}: Names): Promise<MatchedNames> {
  const scanned = [...scan.files.map(({ path }) => path), ...scan.tooLarge];
  const exact = new Set(scanned);
  const elsewhere = new Set([...cloud, ...known]);
  const byName = new Map(scanned.map((path) => [looseName(path), path]));
  // A disk takes a file for there when a folder has its name now.
  const folders = new Set(scanned.flatMap(foldersAbove).map(looseName));
  const isMovedOut = new Set(movedOut.map(looseName));
  const names = new Map<string, string>();
  const leftOut = new Set<string>();
  const hidden: string[] = [];

  async function match(path: string): Promise<void> {
    const namesake = byName.get(looseName(path));
    const isKnown = known.has(path);
    if (!namesake && isMovedOut.has(looseName(path))) return void leftOut.add(path);
    if (folders.has(looseName(path))) return;
    if (!namesake && (!isKnown || scan.truncated)) return;
    const isTaken = namesake !== undefined && elsewhere.has(namesake);
    // Whoever has changed the capitals of a file's name wants the others to see it.
    if (namesake && !isTaken && isKnown && !isSameFile(namesake, path)) return;
    if (!(await exists(path))) return;
    if (!namesake) leftOut.add(path);
    else if (!isTaken) names.set(namesake, path);
    else if (isKnown) hidden.push(path);
  }
  const missing = [...elsewhere].filter((path) => !exact.has(path));
  const inTurn = limitConcurrency(looksAtOnce);
  await Promise.all(missing.map((path) => inTurn(() => match(path))));

  const nameOf = (path: string) => names.get(path) ?? path;
  const tooLarge = scan.tooLarge.map(nameOf);
  return {
    scan: {
      ...scan,
      files: scan.files.map((file) => ({ ...file, path: nameOf(file.path) })),
      tooLarge,
    },
    leftOut: new Set([...leftOut, ...tooLarge]),
    hidden,
  };
}
