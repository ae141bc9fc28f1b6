import { isRecord } from '#base/isRecord.ts';
import type { BaselineChange, BaselineEntry, SentChange } from './syncBridge.ts';

/** What the shell keeps with a folder. */
interface SyncState {
  version: 1;
  baseline: Record<string, BaselineEntry>;
  sent: Record<string, SentChange>;
  /** In milliseconds since the epoch, 0 for never. */
  lastSyncAt: number;
}

/** How many changes the shell takes at once. */
export const mostBaselineChanges = 20_000;

export const isSha256 = (text: unknown): text is string =>
  typeof text === 'string' && /^[0-9a-f]{64}$/.test(text);

const isEntry = (entry: unknown): entry is BaselineEntry =>
  isRecord(entry) && typeof entry.versionId === 'string' && typeof entry.sha256 === 'string';

const isSentChange = (entry: unknown): entry is SentChange =>
  isEntry(entry) && typeof (entry as Partial<SentChange>).askedSha256 === 'string';

/** Of an empty file. It holds no text that anybody could lose. */
export const emptySha256 = 'e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855';

/** In a note, for a version: the cloud has this text, but under another name. The two sides never agreed on it here. */
export const elsewhere = 'elsewhere';

function entriesOf<Entry>(stored: unknown, isValid: (entry: unknown) => entry is Entry) {
  const entries = isRecord(stored) ? Object.entries(stored) : [];
  return Object.fromEntries(entries.filter(([, entry]) => isValid(entry))) as Record<string, Entry>;
}

export function parseSyncState(stored: unknown): SyncState {
  const { baseline, sent, lastSyncAt } =
    isRecord(stored) && stored.version === 1 && isRecord(stored.baseline) ? stored : {};
  return {
    version: 1,
    baseline: entriesOf(baseline, isEntry),
    sent: entriesOf(sent, isSentChange),
    lastSyncAt: typeof lastSyncAt === 'number' ? lastSyncAt : 0,
  };
}

/** Whether the shell can keep it: a change that it refuses takes all others with it. */
export const isValidBaselineUpdate = ({ path, versionId, sha256 }: BaselineChange): boolean =>
  path.length > 0 &&
  path.length <= 1024 &&
  (versionId === undefined || (versionId.length <= 64 && isSha256(sha256)));

export function changeBaseline(
  { baseline, sent, lastSyncAt }: SyncState,
  changes: readonly BaselineChange[],
  syncedAt: number,
): SyncState {
  const entries = new Map(Object.entries(baseline));
  const open = new Map(Object.entries(sent));
  for (const { path, versionId, sha256, revision, sent: change } of changes) {
    if (versionId === undefined) entries.delete(path);
    else entries.set(path, { versionId, sha256, revision });
    if (change) open.set(path, change);
    else open.delete(path);
  }
  return {
    version: 1,
    baseline: Object.fromEntries(entries),
    sent: Object.fromEntries(open),
    lastSyncAt: Number.isFinite(syncedAt) && syncedAt > 0 ? syncedAt : lastSyncAt,
  };
}
