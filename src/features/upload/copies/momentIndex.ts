import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { isWaiting, type Copy } from './copy.ts';
import { recordingIdOf } from './fileIds.ts';

/**
 * Entry of an index in local storage. It shows which moments have a recording on this device, without opening the
 * database.
 */
interface IndexEntry {
  recoveryId: string;
  ownerId: number;
  momentId?: number;
}

const isEntry = (value: unknown): value is IndexEntry =>
  isRecord(value) &&
  typeof value.recoveryId === 'string' &&
  value.recoveryId !== '' &&
  (value.ownerId === 0 || isId(value.ownerId)) &&
  (value.momentId === undefined || isId(value.momentId));

const stored = storedRecord('vorlane.recording-recovery.jobs.v2', (entries) =>
  Array.isArray(entries) ? entries.filter(isEntry) : [],
);

/** Calls the listener when another window has stored or uploaded a recording. */
export const onRecordingsElsewhere = stored.follow;

const write = (entries: IndexEntry[]): void =>
  entries.length > 0 ? stored.write(entries) : stored.remove();

/** Adds the copy to the index. If the copy has been uploaded or deleted, removes its entry instead. */
export function indexRecording(copy: Copy): void {
  const { ownerId, localBackupRecoveryId: recoveryId, localBackupDurable } = copy;
  if (!recoveryId || !localBackupDurable) return;
  const momentId = copy.target?.momentId;
  const entries = stored.read();
  const indexed = entries.find((entry) => entry.recoveryId === recoveryId);
  const others = entries.filter((entry) => entry !== indexed);
  if (!isWaiting(copy)) {
    if (indexed) write(others);
    return;
  }
  if (indexed && indexed.momentId === momentId) return;
  write([...others, { recoveryId, ownerId, momentId }]);
}

/** Removes the entries for which `isThere` returns false. */
export function filterIndex(isThere: (localId: string) => boolean): void {
  const entries = stored.read();
  const remaining = entries.filter(({ recoveryId }) => isThere(recordingIdOf(recoveryId)));
  if (remaining.length < entries.length) write(remaining);
}

/** Returns the id of the recording that a moment is waiting for. */
export function findInIndex(ownerId: number, momentId: number): string | undefined {
  const found = stored
    .read()
    .find((entry) => entry.momentId === momentId && entry.ownerId === ownerId);
  return found && recordingIdOf(found.recoveryId);
}
