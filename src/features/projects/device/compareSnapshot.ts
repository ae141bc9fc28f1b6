import type { SnapshotFileRecord } from '../snapshotRecords.ts';
import type { BaselineChange, BaselineEntry, ScannedFile } from './syncBridge.ts';

export type CloudFile = Pick<SnapshotFileRecord, 'path' | 'version_id' | 'sha256'>;

interface Sides {
  scan: { files: readonly ScannedFile[]; tooLarge: readonly string[]; truncated: boolean };
  cloud: ReadonlyMap<string, CloudFile>;
  /** What both held when they last agreed. */
  baseline: Readonly<Record<string, BaselineEntry>>;
}

export interface Upload {
  file: ScannedFile;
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

/** Compares the folder and the cloud with what they last had in common: only so a new file differs from a deleted one. */
export function compareSnapshot({ scan, cloud, baseline }: Sides): SyncPlan {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  const known = new Map(Object.entries(baseline));
  const tooLarge = new Set(scan.tooLarge);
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
    if (!mine && tooLarge.has(path)) continue;
    const isUnseen = !mine && scan.truncated;
    const isChangedHere = !isUnseen && (mine?.sha256 ?? '') !== sha256;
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
