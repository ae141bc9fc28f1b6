import { limitConcurrency } from '#base/limitConcurrency.ts';
import { foldersAbove, isSameFile, looseName } from './sameName.ts';
import type { FolderScan } from './syncBridge.ts';

const looksAtOnce = 8;

interface Names {
  scan: FolderScan;
  /** Paths of files that this computer has moved to its own cloud storage, such as iCloud. */
  movedOut?: readonly string[];
  /** Paths of all files in the project's cloud. */
  cloud: Iterable<string>;
  /** Paths in the baseline of the last sync. */
  known: ReadonlySet<string>;
  /** Whether the disk finds a file or folder at this path. */
  exists: (path: string) => Promise<boolean>;
}

export interface MatchedNames {
  scan: FolderScan;
  /**
   * Paths of files that exist in the folder but were not read, because they are too large, were moved out, or are
   * excluded by the project's rules.
   */
  leftOut: ReadonlySet<string>;
  /**
   * Paths from the baseline whose name on this disk now belongs to another file. These files are downloaded again under
   * a free name.
   */
  hidden: string[];
}

/**
 * Gives the scanned files the names that they have in the cloud, because a disk may change accents or the case of
 * names.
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
  // `exists` is also true for folders, so skip paths that are folders now.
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
    // The user has changed the case of the file name, so keep the new name.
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
