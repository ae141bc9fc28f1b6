import type { SnapshotFileRecord } from '../snapshotRecords.ts';
import type { BaselineEntry, FolderScan, ScannedFile } from './syncBridge.ts';
import { elsewhere, emptySha256 } from './syncState.ts';

export type CloudFile = Pick<
  SnapshotFileRecord,
  'path' | 'version_id' | 'sha256' | 'size_bytes' | 'device_name'
>;

interface Sides {
  scan: FolderScan;
  cloud: ReadonlyMap<string, CloudFile>;
  /** The baseline: for each path, the version that the folder and the cloud both had when they last agreed. */
  notes: ReadonlyMap<string, BaselineEntry>;
  /**
   * Paths of files that exist in the folder but were not read, because they are too large or excluded by the project's
   * rules.
   */
  leftOut?: ReadonlySet<string>;
  /** Set when the cloud was reset to an earlier state, so that the folder has the newer files. */
  isRestored?: boolean;
}

export interface Upload {
  file: Omit<ScannedFile, 'modifiedAt'>;
  /** The version in the cloud that the upload replaces. Empty for a new file. */
  base: string;
  /** The conflicting version in the cloud. It is kept as a copy with another name. */
  rival?: CloudFile;
}

interface Download {
  file: CloudFile;
  expectedLocalSha256: string;
  /** The conflicting local file. It must be uploaded under another name before the download replaces it. */
  rival?: Upload['file'];
}

/** Changes that are needed so that the folder and the cloud have the same files. */
export interface SyncPlan {
  /** Paths where both sides already have the same content, or both have no file. */
  agreed: { path: string; file?: CloudFile }[];
  uploads: Upload[];
  cloudDeletions: { path: string; base: string }[];
  downloads: Download[];
  localDeletions: { path: string; expectedLocalSha256: string }[];
}

const nothing: BaselineEntry = { versionId: '', sha256: '' };

const hasText = (file?: CloudFile): boolean => file !== undefined && file.sha256 !== emptySha256;

/** Finds the contents that this plan removes from a path in the cloud or in the folder. */
export function takenAway({ scan, cloud }: Pick<Sides, 'scan' | 'cloud'>, plan: SyncPlan) {
  const { uploads, cloudDeletions, downloads, localDeletions } = plan;
  const replaced = [
    ...cloudDeletions.map(({ path }) => path),
    ...uploads.flatMap(({ file, rival }) => (rival ? [] : [file.path])),
  ];
  const leavesFolder = new Set([
    ...downloads.map(({ file }) => file.path),
    ...localDeletions.map(({ path }) => path),
  ]);
  const fromCloud = new Set<string>();
  const fromFolder = new Set<string>();
  /** The paths from which the plan removes a content, by the hash of the content. */
  const taken = new Map<string, Set<string>>();
  function take(path: string, { sha256 }: { sha256: string }, from: Set<string>): void {
    if (sha256 === emptySha256) return;
    from.add(sha256);
    taken.set(sha256, (taken.get(sha256) ?? new Set()).add(path));
  }
  for (const path of replaced) if (cloud.has(path)) take(path, cloud.get(path)!, fromCloud);
  for (const file of scan.files) if (leavesFolder.has(file.path)) take(file.path, file, fromFolder);
  const isReplaced = new Set(replaced);
  const staysInCloud = new Set(
    [...cloud.values()].flatMap(({ path, sha256 }) => (isReplaced.has(path) ? [] : [sha256])),
  );
  const onlySent = new Set(
    [...fromFolder].filter((sha256) => fromCloud.has(sha256) && !staysInCloud.has(sha256)),
  );
  const changing = new Set([...replaced, ...leavesFolder]);
  for (const { path, sha256 } of scan.files)
    if (leavesFolder.has(path) && onlySent.has(sha256)) changing.delete(path);
  return {
    leavesFolder,
    fromCloud,
    fromFolder,
    isReplaced,
    taken,
    /** Paths that this sync changes. Their baseline entries stay valid until the path is changed. */
    changing,
    /** Hashes of contents that the cloud keeps only if the uploads of this sync succeed. */
    onlySent,
  };
}

/**
 * Returns the contents that the plan would delete on both sides. This happens if a file was moved to different paths in
 * the folder and in the cloud.
 */
function movedApart(sides: Sides, plan: SyncPlan): Set<string> {
  const { leavesFolder, fromCloud, fromFolder } = takenAway(sides, plan);
  const stays = new Set([
    ...plan.downloads.flatMap(({ file, rival = file }) => [file.sha256, rival.sha256]),
    ...sides.scan.files.flatMap(({ path, sha256 }) => (leavesFolder.has(path) ? [] : [sha256])),
  ]);
  return new Set([...fromFolder].filter((sha256) => fromCloud.has(sha256) && !stays.has(sha256)));
}

/**
 * Plans a sync by comparing the folder and the cloud with the baseline, which shows on which side a file has changed.
 */
export function compareSnapshot(sides: Sides): SyncPlan {
  const first = planSync(sides, new Set());
  const endangered = movedApart(sides, first);
  return endangered.size > 0 ? planSync(sides, endangered) : first;
}

/**
 * Plans the sync. Local files whose content is in `mustStay` count as changed, so that they are uploaded and not
 * deleted.
 */
function planSync(
  { scan, cloud, notes, leftOut, isRestored }: Sides,
  mustStay: ReadonlySet<string>,
): SyncPlan {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  const plan: SyncPlan = {
    agreed: [],
    uploads: [],
    cloudDeletions: [],
    downloads: [],
    localDeletions: [],
  };

  for (const path of [...new Set([...local.keys(), ...cloud.keys(), ...notes.keys()])].sort()) {
    const mine = local.get(path);
    const theirs = cloud.get(path);
    const { versionId, sha256 } = notes.get(path) ?? nothing;
    if (!mine && leftOut?.has(path)) continue;
    const isUnseen = !mine && scan.truncated;
    const isNewHere = (mine?.sha256 ?? '') !== sha256 || mustStay.has(sha256);
    const isAgreed = versionId !== '' && versionId !== elsewhere;
    const isEmptied = mine?.sha256 === emptySha256 && hasText(theirs);
    // An empty file may be left from a failed download, so don't count it as a change by the user.
    const isBlank = isEmptied && !isAgreed;
    const isChangedHere = !isUnseen && !isBlank && isNewHere;
    // A file may be empty because the disk was full. So treat an emptied file as a conflict, which keeps the old text
    // as a copy.
    const isChangedThere = isEmptied || (theirs?.version_id ?? '') !== versionId;
    const expectedLocalSha256 = mine?.sha256 ?? (isUnseen ? sha256 || (theirs?.sha256 ?? '') : '');

    if (isChangedHere && isChangedThere) {
      if (mine?.sha256 === theirs?.sha256) plan.agreed.push({ path, file: theirs });
      else if (!mine) plan.downloads.push({ file: theirs!, expectedLocalSha256 });
      else if (!hasText(theirs)) plan.uploads.push({ file: mine, base: theirs?.version_id ?? '' });
      else if (isAgreed || isRestored)
        plan.uploads.push({ file: mine, base: theirs!.version_id, rival: theirs });
      // It is unknown which text is newer, so the cloud's version keeps the name, and the local file is renamed.
      else plan.downloads.push({ file: theirs!, expectedLocalSha256, rival: mine });
    } else if (isChangedHere) {
      if (mine) plan.uploads.push({ file: mine, base: versionId });
      else if (theirs) plan.cloudDeletions.push({ path, base: theirs.version_id });
      else plan.agreed.push({ path });
    } else if (isChangedThere) {
      if (theirs) plan.downloads.push({ file: theirs, expectedLocalSha256 });
      else if (mine) plan.localDeletions.push({ path, expectedLocalSha256 });
      // Neither side has the file, unless an incomplete scan has missed it in the folder.
      else if (!isUnseen) plan.agreed.push({ path });
    }
  }
  return plan;
}
