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
  /** What both held when they last agreed. */
  notes: ReadonlyMap<string, BaselineEntry>;
  /** There, but not read: too large, or left out by the project's rules. */
  leftOut?: ReadonlySet<string>;
  /** The cloud went back to an earlier state: what the folder has is newer. */
  isRestored?: boolean;
}

export interface Upload {
  file: Omit<ScannedFile, 'modifiedAt'>;
  /** The version that is replaced, empty for none. */
  base: string;
  /** What somebody else wrote there meanwhile. */
  rival?: CloudFile;
}

interface Download {
  file: CloudFile;
  expectedLocalSha256: string;
  /** What stands there in the folder, and nowhere in the cloud: it must get there first, under another name. */
  rival?: Upload['file'];
}

/** What has to be done so that both sides agree. */
export interface SyncPlan {
  /** Where both hold the same by now, or nothing. */
  agreed: { path: string; file?: CloudFile }[];
  uploads: Upload[];
  cloudDeletions: { path: string; base: string }[];
  downloads: Download[];
  localDeletions: { path: string; expectedLocalSha256: string }[];
}

const nothing: BaselineEntry = { versionId: '', sha256: '' };

const hasText = (file?: CloudFile): boolean => file !== undefined && file.sha256 !== emptySha256;

/** The contents that this plan takes from one of their places, in the cloud and in the folder. */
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
  /** The places that each content loses. */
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
    /** The places whose notes hold until their turn comes. */
    changing,
    /** Contents that the cloud only keeps if it accepts what is sent. */
    onlySent,
  };
}

/**
 * The contents that this plan would take from both sides: somebody moved the file here, somebody else moved it there,
 * and each side takes away what the other has kept.
 */
function movedApart(sides: Sides, plan: SyncPlan): Set<string> {
  const { leavesFolder, fromCloud, fromFolder } = takenAway(sides, plan);
  const stays = new Set([
    ...plan.downloads.flatMap(({ file, rival = file }) => [file.sha256, rival.sha256]),
    ...sides.scan.files.flatMap(({ path, sha256 }) => (leavesFolder.has(path) ? [] : [sha256])),
  ]);
  return new Set([...fromFolder].filter((sha256) => fromCloud.has(sha256) && !stays.has(sha256)));
}

/** Compares the folder and the cloud with what they last had in common: only so a new file differs from a deleted one. */
export function compareSnapshot(sides: Sides): SyncPlan {
  const first = planSync(sides, new Set());
  const endangered = movedApart(sides, first);
  return endangered.size > 0 ? planSync(sides, endangered) : first;
}

/** Files with a content that must stay count as changed here. */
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
    // Its place was kept for a download that did not come.
    const isBlank = isEmptied && !isAgreed;
    const isChangedHere = !isUnseen && !isBlank && isNewHere;
    // Nobody knows whether its user has emptied it, or a full disk: the text stays beside it.
    const isChangedThere = isEmptied || (theirs?.version_id ?? '') !== versionId;
    const expectedLocalSha256 = mine?.sha256 ?? (isUnseen ? sha256 || (theirs?.sha256 ?? '') : '');

    if (isChangedHere && isChangedThere) {
      if (mine?.sha256 === theirs?.sha256) plan.agreed.push({ path, file: theirs });
      else if (!mine) plan.downloads.push({ file: theirs!, expectedLocalSha256 });
      else if (!hasText(theirs)) plan.uploads.push({ file: mine, base: theirs?.version_id ?? '' });
      else if (isAgreed || isRestored)
        plan.uploads.push({ file: mine, base: theirs!.version_id, rival: theirs });
      // Nobody knows how old the folder's text is: the one that all others have keeps its name.
      else plan.downloads.push({ file: theirs!, expectedLocalSha256, rival: mine });
    } else if (isChangedHere) {
      if (mine) plan.uploads.push({ file: mine, base: versionId });
      else if (theirs) plan.cloudDeletions.push({ path, base: theirs.version_id });
      else plan.agreed.push({ path });
    } else if (isChangedThere) {
      if (theirs) plan.downloads.push({ file: theirs, expectedLocalSha256 });
      else if (mine) plan.localDeletions.push({ path, expectedLocalSha256 });
      // Whether the folder still has it, only a whole scan can tell.
      else if (!isUnseen) plan.agreed.push({ path });
    }
  }
  return plan;
}
