import { limitConcurrency } from '#base/limitConcurrency.ts';
import { foldersAbove, isSameFile, looseName } from './sameName.ts';
import type { FolderScan } from './syncBridge.ts';

const looksAtOnce = 8;

interface Names {
  scan: FolderScan;
  /** Paths of files that a Mac has moved to iCloud. */
  movedToICloud?: readonly string[];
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

/** What a sync does with a file in the cloud or in the baseline whose exact path the scan hasn't found. */
type Treatment =
  /** The file counts as missing in the folder. */
  | 'missing'
  /** The folder has the file, but the disk spells its name differently. */
  | 'sameFile'
  /** This sync neither downloads nor deletes the file. */
  | 'skip'
  /** The baseline entry is deleted, so the file counts as new and not as deleted by the user. */
  | 'downloadAgain'
  /** The file is skipped, and its entry is deleted. So the file is downloaded when its ignore rule is removed. */
  | 'skipUntilRuleIsRemoved';

/**
 * Gives the scanned files the names that they have in the cloud, because a disk may change accents or the case of
 * names.
 */
export async function matchNames(names: Names): Promise<MatchedNames> {
  const { scan, cloud, known, exists } = names;
  const scanned = [...scan.files.map(({ path }) => path), ...scan.tooLarge];
  const spellings = new Map(scanned.map((path) => [looseName(path), path]));
  const onDisk = new Set(scanned);
  const expected = new Set([...cloud, ...known]);
  const inTurn = limitConcurrency(looksAtOnce);

  const treat = createTreatment(names, { scanned, spellings, expected });
  const unfound = await Promise.all(
    [...expected]
      .filter((path) => !onDisk.has(path))
      .map((path) => inTurn(async () => ({ path, treatment: await treat(path) }))),
  );
  const pathsTo = (...treatments: Treatment[]) =>
    unfound.flatMap(({ path, treatment }) => (treatments.includes(treatment) ? path : []));
  const namesInCloud = new Map(
    pathsTo('sameFile').map((path) => [spellings.get(looseName(path))!, path]),
  );

  const added = scanned.filter((path) => !expected.has(path) && !namesInCloud.has(path));
  const nameInCloud = matchFolders(cloud, scanned);
  await Promise.all(
    added.map((path) =>
      inTurn(async () => {
        const name = nameInCloud(path);
        // The disk finds the file under both names only if it treats them as one.
        if (name !== path && (await exists(name))) namesInCloud.set(path, name);
      }),
    ),
  );

  const nameOf = (path: string) => namesInCloud.get(path) ?? path;
  const tooLarge = scan.tooLarge.map(nameOf);
  return {
    scan: {
      ...scan,
      files: scan.files.map((file) => ({ ...file, path: nameOf(file.path) })),
      tooLarge,
    },
    skipped: new Set([...pathsTo('skip', 'skipUntilRuleIsRemoved'), ...tooLarge]),
    outdated: pathsTo('downloadAgain', 'skipUntilRuleIsRemoved'),
  };
}

interface ScannedNames {
  scanned: readonly string[];
  /** The scanned paths, by their `looseName`. */
  spellings: ReadonlyMap<string, string>;
  /** Paths in the cloud and in the baseline. */
  expected: ReadonlySet<string>;
}

/** Returns a function that decides what happens to a file whose exact path the scan hasn't found. */
function createTreatment(
  { scan, movedToICloud = [], known, isIgnored, wasIgnored, exists }: Names,
  { scanned, spellings, expected }: ScannedNames,
) {
  // `exists` is also true for folders, so paths that are folders now are missing files.
  const folders = new Set(scanned.flatMap(foldersAbove).map(looseName));
  const namesInICloud = new Set(movedToICloud.map(looseName));

  async function treatSpelling(path: string, spelling: string): Promise<Treatment> {
    const isOtherFile = expected.has(spelling);
    const isKnown = known.has(path);
    if (folders.has(looseName(path))) return 'missing';
    // The user has changed the case of the file name, so keep the new name.
    if (!isOtherFile && isKnown && !isSameFile(spelling, path)) return 'missing';
    if (!(await exists(path))) return 'missing';
    if (!isOtherFile) return 'sameFile';
    // On this disk, another file now has the name. So the missing file stays in the cloud until the name is free.
    return isKnown ? 'downloadAgain' : 'missing';
  }

  async function treatUnscanned(path: string): Promise<Treatment> {
    if (namesInICloud.has(looseName(path))) return 'skip';
    const isCovered = isIgnored(path);
    const isKnown = known.has(path);
    // The user has deleted only their own copy of a file that a rule covers, so keep the file for the other members.
    if (isKnown && (isCovered || wasIgnored(path)) && !(await exists(path)))
      return isCovered ? 'skipUntilRuleIsRemoved' : 'downloadAgain';
    if (isCovered) return 'skip';
    if (folders.has(looseName(path)) || !isKnown || scan.truncated) return 'missing';
    return (await exists(path)) ? 'skip' : 'missing';
  }

  return (path: string): Promise<Treatment> => {
    const spelling = spellings.get(looseName(path));
    return spelling === undefined ? treatUnscanned(path) : treatSpelling(path, spelling);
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
