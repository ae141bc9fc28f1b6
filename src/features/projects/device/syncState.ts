import { isRecord } from '#base/isRecord.ts';
import type { BaselineChange, BaselineEntry } from './syncBridge.ts';

/** What the shell keeps with a folder. */
interface SyncState {
  version: 1;
  baseline: Record<string, BaselineEntry>;
  /** In milliseconds since the epoch, 0 for never. */
  lastSyncAt: number;
}

/** How many changes the shell takes at once. */
export const mostBaselineChanges = 20_000;

export const isSha256 = (text: unknown): text is string =>
  typeof text === 'string' && /^[0-9a-f]{64}$/.test(text);

const isEntry = (entry: unknown): entry is BaselineEntry =>
  isRecord(entry) && typeof entry.versionId === 'string' && typeof entry.sha256 === 'string';

export function parseSyncState(stored: unknown): SyncState {
  if (!isRecord(stored) || stored.version !== 1 || !isRecord(stored.baseline))
    return { version: 1, baseline: {}, lastSyncAt: 0 };
  const { baseline, lastSyncAt } = stored;
  const entries = Object.entries(baseline).filter(([, entry]) => isEntry(entry));
  return {
    version: 1,
    baseline: Object.fromEntries(entries) as SyncState['baseline'],
    lastSyncAt: typeof lastSyncAt === 'number' ? lastSyncAt : 0,
  };
}

/** Whether the shell can keep it: a change that it refuses takes all others with it. */
export const isValidBaselineUpdate = ({ path, versionId, sha256 }: BaselineChange): boolean =>
  path.length > 0 &&
  path.length <= 1024 &&
  (versionId === undefined || (versionId.length <= 64 && isSha256(sha256)));

export function changeBaseline(
  { baseline, lastSyncAt }: SyncState,
  changes: readonly BaselineChange[],
  syncedAt: number,
): SyncState {
  const entries = new Map(Object.entries(baseline));
  for (const { path, versionId, sha256 } of changes) {
    if (versionId === undefined) entries.delete(path);
    else entries.set(path, { versionId, sha256 });
  }
  return {
    version: 1,
    baseline: Object.fromEntries(entries),
    lastSyncAt: Number.isFinite(syncedAt) && syncedAt > 0 ? syncedAt : lastSyncAt,
  };
}
