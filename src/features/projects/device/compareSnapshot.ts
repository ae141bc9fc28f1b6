import { lostContents } from './lastCopies.ts';
import type { BaselineEntry, ScannedFile } from './syncBridge.ts';
import type { CloudFile, Download, Sides, SyncPlan, Upload } from './syncPlan.ts';
import { emptySha256, hasAgreedVersion } from './syncState.ts';

interface Comparison extends Sides {
  /**
   * The baseline: for each path, the version that the folder and the cloud both had when they last agreed. An entry
   * without such a version marks a file that the sync may replace (see `hasAgreedVersion`).
   */
  baseline: ReadonlyMap<string, BaselineEntry>;
  /** Paths that this sync skips if the scan hasn't found them. */
  skipped?: ReadonlySet<string>;
  /** Set when the cloud was reset to an earlier state, so that the folder has the newer files. */
  isRestored?: boolean;
}

/** The change of one file that makes both sides equal. If they already are, `record` only updates the baseline. */
type FileChange =
  | { kind: 'record'; path: string; file?: CloudFile }
  | ({ kind: 'upload' } & Upload)
  | ({ kind: 'download' } & Download)
  | { kind: 'deleteInCloud'; path: string; base: string }
  | { kind: 'deleteInFolder'; path: string; expectedLocalSha256: string };

/**
 * Plans a sync by comparing the folder and the cloud with the baseline, which shows on which side a file has changed.
 */
export function compareSnapshot(sides: Comparison): SyncPlan {
  const plan = planFiles(sides, new Set());
  // If this plan would remove the last copy of a text, plan again and upload the text.
  const lost = lostContents(sides, plan);
  return lost.size > 0 ? planFiles(sides, lost) : plan;
}

/**
 * Plans the sync. Local files whose content is in `mustStay` count as changed, so that they are uploaded and not
 * deleted.
 */
function planFiles(
  { scan, cloud, baseline, skipped, isRestored = false }: Comparison,
  mustStay: ReadonlySet<string>,
): SyncPlan {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  function planFile(path: string): FileChange | undefined {
    const mine = local.get(path);
    const theirs = cloud.get(path);
    const entry = baseline.get(path);
    if (mine) {
      const isChangedHere = mine.sha256 !== entry?.sha256 || mustStay.has(mine.sha256);
      return planPresent(mine, theirs, entry, { isChangedHere, isRestored });
    }
    if (skipped?.has(path)) return undefined;
    return scan.truncated ? planUnseen(theirs, entry) : planMissing(path, theirs, entry);
  }
  const paths = [...new Set([...local.keys(), ...cloud.keys(), ...baseline.keys()])].sort();
  const changes = paths.flatMap((path) => planFile(path) ?? []);
  return {
    agreed: changes.filter((change) => change.kind === 'record'),
    uploads: changes.filter((change) => change.kind === 'upload'),
    cloudDeletions: changes.filter((change) => change.kind === 'deleteInCloud'),
    downloads: changes.filter((change) => change.kind === 'download'),
    localDeletions: changes.filter((change) => change.kind === 'deleteInFolder'),
  };
}

/** Plans the change of a file that is in the folder. Returns undefined if the file has changed on neither side. */
function planPresent(
  mine: ScannedFile,
  theirs: CloudFile | undefined,
  entry: BaselineEntry | undefined,
  { isChangedHere, isRestored }: { isChangedHere: boolean; isRestored: boolean },
): FileChange | undefined {
  const { path, sha256: expectedLocalSha256 } = mine;
  if (!theirs && isChangedHere) return { kind: 'upload', file: mine, base: '' };
  if (!theirs) return { kind: 'deleteInFolder', path, expectedLocalSha256 };

  const upload = { kind: 'upload', file: mine, base: theirs.version_id } as const;
  const download = { kind: 'download', file: theirs, expectedLocalSha256 } as const;
  const isChangedThere = theirs.version_id !== entry?.versionId;
  const isAgreed = hasAgreedVersion(entry);
  const hasText = theirs.sha256 !== emptySha256;
  const isEmptied = mine.sha256 === emptySha256 && hasText;
  // An empty file may be left from a failed download, so don't count it as a change by the user.
  if (isEmptied && !isAgreed) return download;
  if (!isChangedHere) return isChangedThere ? download : undefined;
  // A file may be empty because the disk was full. So treat an emptied file as a conflict, which keeps the old text as
  // a copy.
  if (!isChangedThere && !isEmptied) return upload;

  if (mine.sha256 === theirs.sha256) return { kind: 'record', path, file: theirs };
  if (!hasText) return upload;
  // Both sides have changed. The local file keeps its name, and the cloud's text becomes a copy.
  if (isAgreed || isRestored) return { ...upload, keepAsCopy: theirs };
  // It is unknown which text is newer, so the cloud's version keeps the name, and the local file is renamed.
  return { ...download, keepAsCopy: mine };
}

/** Plans the change of a file that is missing in the folder. */
function planMissing(path: string, theirs?: CloudFile, entry?: BaselineEntry): FileChange {
  if (!theirs) return { kind: 'record', path };
  if (theirs.version_id === entry?.versionId)
    return { kind: 'deleteInCloud', path, base: theirs.version_id };
  return { kind: 'download', file: theirs, expectedLocalSha256: '' };
}

/** Plans the change of a file that may be in the folder, because the scan has stopped before the end. */
function planUnseen(theirs?: CloudFile, entry?: BaselineEntry): FileChange | undefined {
  if (!theirs || theirs.version_id === entry?.versionId) return undefined;
  return {
    kind: 'download',
    file: theirs,
    expectedLocalSha256: entry?.sha256 ?? theirs.sha256,
  };
}
