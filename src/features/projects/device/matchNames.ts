import { limitConcurrency } from '#base/limitConcurrency.ts';
import { foldersAbove, isSameFile, looseName } from './sameName.ts';
import type { FolderScan } from './syncBridge.ts';

const looksAtOnce = 8;

interface Names {
  scan: FolderScan;
  /** Paths of files that this computer has moved to its own cloud storage, such as iCloud. */
  movedOut?: readonly string[];
  /** Paths of all files in the project's cloud. */
  cloud: readonly string[];
  /** Paths in the baseline of the last sync. */
  known: ReadonlySet<string>;
  /** Whether the project's ignore rules cover a path. */
  isIgnored: (path: string) => boolean;
  /** Whether the rules covered a path at the last sync. */
  wasIgnored: (path: string) => boolean;
  /** Whether the disk finds a file or folder at this path. */
  exists: (path: string) => Promise<boolean>;
}

export interface MatchedNames {
  scan: FolderScan;
  /**
   * Paths that this sync skips, because their files are too large, are in the computer's own cloud storage, are
   * excluded by the project's rules, or exist although the scan hasn't found them.
   */
  skipped: ReadonlySet<string>;
  /** Paths whose baseline entry must be deleted, so that the missing file doesn't count as deleted by the user. */
  outdated: string[];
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
  isIgnored,
  wasIgnored,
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
  const skipped = new Set<string>();
  const outdated: string[] = [];

  async function match(path: string): Promise<void> {
    const namesake = byName.get(looseName(path));
    const isKnown = known.has(path);
    if (!namesake && isMovedOut.has(looseName(path))) return void skipped.add(path);
    const isSkipped = !namesake && isIgnored(path);
    if (isSkipped) skipped.add(path);
    // The user has deleted only their own copy. When the rule is removed, the file is downloaded again.
    if (!namesake && isKnown && (isSkipped || wasIgnored(path)) && !(await exists(path)))
      return void outdated.push(path);
    if (isSkipped) return;
    if (folders.has(looseName(path))) return;
    if (!namesake && (!isKnown || scan.truncated)) return;
    const isTaken = namesake !== undefined && elsewhere.has(namesake);
    // The user has changed the case of the file name, so keep the new name.
    if (namesake && !isTaken && isKnown && !isSameFile(namesake, path)) return;
    if (!(await exists(path))) return;
    if (!namesake) skipped.add(path);
    else if (!isTaken) names.set(namesake, path);
    // On this disk, another file now has the name. So the missing file is downloaded again under a free name.
    else if (isKnown) outdated.push(path);
  }
  const missing = [...elsewhere].filter((path) => !exact.has(path));
  const inTurn = limitConcurrency(looksAtOnce);
  await Promise.all(missing.map((path) => inTurn(() => match(path))));

  const added = scanned.filter((path) => !elsewhere.has(path) && !names.has(path));
  const nameInCloud = matchFolders(cloud, scanned);
  await Promise.all(
    added.map((path) =>
      inTurn(async () => {
        const name = nameInCloud(path);
        // The disk finds the file under both names only if it treats them as one.
        if (name !== path && (await exists(name))) names.set(path, name);
      }),
    ),
  );

  const nameOf = (path: string) => names.get(path) ?? path;
  const tooLarge = scan.tooLarge.map(nameOf);
  return {
    scan: {
      ...scan,
      files: scan.files.map((file) => ({ ...file, path: nameOf(file.path) })),
      tooLarge,
    },
    skipped: new Set([...skipped, ...tooLarge]),
    outdated,
  };
}

/**
 * Returns a function that writes the folder of a new file as in the cloud. Otherwise, the file would be in a second
 * folder for members whose disk distinguishes the two names.
 */
function matchFolders(cloud: readonly string[], scanned: readonly string[]) {
  const inCloud = new Set(cloud.flatMap(foldersAbove));
  const onDisk = new Set(scanned.flatMap(foldersAbove));
  const missing = [...inCloud].filter((folder) => !onDisk.has(folder));
  const byName = new Map(missing.map((folder) => [looseName(folder), folder]));
  return (path: string): string => {
    const folder = foldersAbove(path).findLast(
      (each) => inCloud.has(each) || byName.has(looseName(each)),
    );
    if (folder === undefined || inCloud.has(folder)) return path;
    return byName.get(looseName(folder))! + path.slice(folder.length);
  };
}
