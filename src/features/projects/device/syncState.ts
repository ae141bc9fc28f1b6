import { isRecord } from '#base/isRecord.ts';
import type { BaselineChange, BaselineEntry, SentChange } from './syncBridge.ts';

/** Data that the shell stores with a folder. */
interface SyncState {
  version: 1;
  baseline: Record<string, BaselineEntry>;
  /** Changes that were sent to the cloud, and may have arrived although their responses were lost, by path. */
  sent: Record<string, SentChange>;
  /** Time in milliseconds since the epoch, or 0 if the folder was never synced. */
  lastSyncAt: number;
  /** The ignore rules of the last completed sync and of all later ones. */
  ignoreRules: string[];
}

/** The largest number of changes in one update of the baseline. */
export const mostBaselineChanges = 20_000;

export const isSha256 = (text: unknown): text is string =>
  typeof text === 'string' && /^[0-9a-f]{64}$/.test(text);

const isEntry = (entry: unknown): entry is BaselineEntry =>
  isRecord(entry) && typeof entry.versionId === 'string' && typeof entry.sha256 === 'string';

const isSentChange = (entry: unknown): entry is SentChange =>
  isEntry(entry) && typeof (entry as Partial<SentChange>).askedSha256 === 'string';

/** The hash of an empty file. Such a file has no text that could be lost. */
export const emptySha256 = 'e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855';

/**
 * Stored in a baseline entry in place of a version id, if the cloud has the content under another path, or if an
 * application still has the file's old text open.
 */
const elsewhere = 'elsewhere';

/**
 * Returns the entry of a local file that the sync may replace. If the user changes the file first, this counts as a
 * conflict.
 */
export const replaceableEntry = (entry: BaselineEntry): BaselineEntry => ({
  ...entry,
  versionId: elsewhere,
});

/** Whether the folder and the cloud once had the same version at the path of this entry. */
export const hasAgreedVersion = (entry?: BaselineEntry): boolean =>
  entry !== undefined && entry.versionId !== elsewhere;

function entriesOf<Entry>(stored: unknown, isValid: (entry: unknown) => entry is Entry) {
  const entries = isRecord(stored) ? Object.entries(stored) : [];
  return Object.fromEntries(entries.filter(([, entry]) => isValid(entry))) as Record<string, Entry>;
}

export function parseSyncState(stored: unknown): SyncState {
  const { baseline, sent, lastSyncAt, ignoreRules } =
    isRecord(stored) && stored.version === 1 && isRecord(stored.baseline) ? stored : {};
  return {
    version: 1,
    baseline: entriesOf(baseline, isEntry),
    sent: entriesOf(sent, isSentChange),
    lastSyncAt: typeof lastSyncAt === 'number' ? lastSyncAt : 0,
    ignoreRules: Array.isArray(ignoreRules)
      ? ignoreRules.filter((rule) => typeof rule === 'string')
      : [],
  };
}

/** Whether the shell can store this change. A single invalid change would make the shell refuse the whole update. */
export const isValidBaselineUpdate = ({ path, versionId, sha256 }: BaselineChange): boolean =>
  path.length > 0 &&
  path.length <= 1024 &&
  (versionId === undefined || (versionId.length <= 64 && isSha256(sha256)));

/** Returns the state after changes of the baseline. If `syncedAt` is 0, the time of the last sync stays. */
export function changeBaseline(
  { baseline, sent, lastSyncAt, ignoreRules }: SyncState,
  changes: readonly BaselineChange[],
  syncedAt: number,
  rules: readonly string[] = ignoreRules,
): SyncState {
  const entries = new Map(Object.entries(baseline));
  const sentChanges = new Map(Object.entries(sent));
  for (const { path, versionId, sha256, revision, sent: change } of changes) {
    if (versionId === undefined) entries.delete(path);
    else entries.set(path, { versionId, sha256, revision });
    if (change) sentChanges.set(path, change);
    else sentChanges.delete(path);
  }
  return {
    version: 1,
    baseline: Object.fromEntries(entries),
    sent: Object.fromEntries(sentChanges),
    lastSyncAt: Number.isFinite(syncedAt) && syncedAt > 0 ? syncedAt : lastSyncAt,
    ignoreRules: [...rules],
  };
}
