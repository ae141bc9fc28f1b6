import type { BaselineEntry, SentChange, SyncBridge } from './syncBridge.ts';
import type { CloudFile } from './syncPlan.ts';

export type StoredBaseline = Awaited<ReturnType<SyncBridge['baseline']>>;
export type BaselineEntries = Map<string, BaselineEntry>;

interface Side {
  /** The revision of the project's files in the cloud. */
  revision: number;
  /** The name of this computer in the cloud. */
  deviceName: string;
}

/**
 * Returns the valid baseline entry after the response to a sent change was lost. Returns undefined if another member
 * has changed the file in the meantime.
 */
function entryAfterChange(
  { askedSha256, ...before }: SentChange,
  file: CloudFile | undefined,
  { revision, deviceName }: Side,
): BaselineEntry | undefined {
  if ((file?.version_id ?? '') === before.versionId) return before;
  const hasArrived = file?.sha256 === askedSha256 && file.device_name === deviceName;
  return hasArrived ? { versionId: file.version_id, sha256: askedSha256, revision } : undefined;
}

/** Whether the cloud was reset to an earlier revision than the baseline. */
export const isRestored = ({ entries }: StoredBaseline, { revision }: Pick<Side, 'revision'>) =>
  Object.values(entries).some((entry) => (entry.revision ?? 0) > revision);

/** Returns the baseline entries of earlier syncs that are still valid. */
export function validBaseline(
  { entries, sent = {} }: StoredBaseline,
  cloud: ReadonlyMap<string, CloudFile>,
  side: Side,
): BaselineEntries {
  const baseline = new Map(Object.entries(entries));
  for (const [path, change] of Object.entries(sent)) {
    const entry = entryAfterChange(change, cloud.get(path), side);
    if (entry?.versionId) baseline.set(path, entry);
    else baseline.delete(path);
  }
  // If the cloud was reset to an earlier state, delete the entries of newer files. Otherwise, these files would count
  // as deleted in the cloud.
  for (const [path, entry] of baseline)
    if ((entry.revision ?? 0) > side.revision) baseline.delete(path);
  return baseline;
}
