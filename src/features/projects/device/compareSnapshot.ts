import type { SnapshotFileRecord } from '../snapshotRecords.ts';
import type { BaselineChange, BaselineEntry, FolderScan, ScannedFile } from './syncBridge.ts';

export type CloudFile = Pick<SnapshotFileRecord, 'path' | 'version_id' | 'sha256' | 'size_bytes'>;

interface Sides {
  scan: FolderScan;
  cloud: ReadonlyMap<string, CloudFile>;
  /** What both held when they last agreed. */
  baseline: Readonly<Record<string, BaselineEntry>>;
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
}

/** What has to be done so that both sides agree. */
export interface SyncPlan {
  agreed: BaselineChange[];
  uploads: Upload[];
  cloudDeletions: { path: string; base: string }[];
  downloads: Download[];
  localDeletions: { path: string; expectedLocalSha256: string }[];
}

const nothing: BaselineEntry = { versionId: '', sha256: '' };

/** The contents that this plan takes from one of their places, in the cloud and in the folder. */
export function takenAway({ scan, cloud }: Omit<Sides, 'baseline'>, plan: SyncPlan) {
  const { uploads, cloudDeletions, downloads, localDeletions } = plan;
  const replaced = [
    ...cloudDeletions.map(({ path }) => path),
    ...uploads.flatMap(({ file, rival }) => (rival ? [] : [file.path])),
  ];
  const leavesFolder = new Set([
    ...downloads.map(({ file }) => file.path),
    ...localDeletions.map(({ path }) => path),
  ]);
  const left = scan.files.filter(({ path }) => leavesFolder.has(path));
  return {
    leavesFolder,
    fromCloud: new Set(replaced.flatMap((path) => cloud.get(path)?.sha256 ?? [])),
    fromFolder: new Set(left.map(({ sha256 }) => sha256)),
  };
}

/**
 * The contents that this plan would take from both sides: somebody moved the file here, somebody else moved it there,
 * and each side takes away what the other has kept.
 */
function movedApart(sides: Sides, plan: SyncPlan): Set<string> {
  const { leavesFolder, fromCloud, fromFolder } = takenAway(sides, plan);
  const stays = new Set([
    ...plan.downloads.map(({ file }) => file.sha256),
    ...sides.scan.files.flatMap(({ path, sha256 }) => (leavesFolder.has(path) ? [] : [sha256])),
  ]);
  return new Set([...fromFolder].filter((sha256) => fromCloud.has(sha256) && !stays.has(sha256)));
}

/** Compares the folder and the cloud with what they last had in common: only so a new file differs from a deleted one. */
export function compareSnapshot(sides: Sides): SyncPlan {
  const plan = planSync(sides, new Set());
  const endangered = movedApart(sides, plan);
  return endangered.size > 0 ? planSync(sides, endangered) : plan;
}

/** Files with a content that must stay count as changed here. */
function planSync({ scan, cloud, baseline }: Sides, mustStay: ReadonlySet<string>): SyncPlan {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  const known = new Map(Object.entries(baseline));
  const leftOut = new Set([...scan.tooLarge, ...(scan.ignored ?? [])]);
  const plan: SyncPlan = {
    agreed: [],
    uploads: [],
    cloudDeletions: [],
    downloads: [],
    localDeletions: [],
  };

  for (const path of [...new Set([...local.keys(), ...cloud.keys(), ...known.keys()])].sort()) {
    const mine = local.get(path);
    const theirs = cloud.get(path);
    const { versionId, sha256 } = known.get(path) ?? nothing;
    if (!mine && leftOut.has(path)) continue;
    const isUnseen = !mine && scan.truncated;
    const isNewHere = (mine?.sha256 ?? '') !== sha256 || mustStay.has(sha256);
    const isChangedHere = !isUnseen && isNewHere;
    const isChangedThere = (theirs?.version_id ?? '') !== versionId;
    const expectedLocalSha256 = mine?.sha256 ?? (isUnseen ? sha256 : '');

    if (isChangedHere && isChangedThere) {
      if (mine?.sha256 === theirs?.sha256)
        plan.agreed.push({ path, versionId: theirs?.version_id, sha256: theirs?.sha256 ?? '' });
      else if (mine)
        plan.uploads.push({ file: mine, base: theirs?.version_id ?? '', rival: theirs });
      else plan.downloads.push({ file: theirs!, expectedLocalSha256 });
    } else if (isChangedHere) {
      if (mine) plan.uploads.push({ file: mine, base: versionId });
      else if (theirs) plan.cloudDeletions.push({ path, base: theirs.version_id });
      else plan.agreed.push({ path, sha256: '' });
    } else if (isChangedThere) {
      if (theirs) plan.downloads.push({ file: theirs, expectedLocalSha256 });
      else if (mine) plan.localDeletions.push({ path, expectedLocalSha256 });
      // Whether the folder still has it, only a whole scan can tell.
      else if (!isUnseen) plan.agreed.push({ path, sha256: '' });
    }
  }
  return plan;
}
