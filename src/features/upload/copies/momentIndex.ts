import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { recordingIdOf } from './fileIds.ts';
import type { Copy } from './copy.ts';

/** Tells whether the sound of a moment lies here without opening the database. */
interface IndexEntry {
  recoveryId: string;
  ownerId: number;
  momentId?: number;
  expiresAt: number;
  /** The file could not be deleted; nobody shall be offered it again. */
  deletePending: boolean;
}

const isEntry = (value: unknown): value is IndexEntry =>
  isRecord(value) &&
  typeof value.recoveryId === 'string' &&
  value.recoveryId !== '' &&
  (value.ownerId === 0 || isId(value.ownerId)) &&
  (value.momentId === undefined || isId(value.momentId)) &&
  Number.isFinite(value.expiresAt);

const stored = storedRecord('vorlane.recording-recovery.jobs.v2', (entries) =>
  Array.isArray(entries) ? entries.filter(isEntry) : [],
);

/** Calls back whenever another window has kept a recording, or sent one. */
export const onRecordingsElsewhere = stored.follow;

const write = (entries: IndexEntry[]): void =>
  entries.length > 0 ? stored.write(entries) : stored.remove();

/** Notes which moment waits for the recording, as long as one does. */
export function indexRecording(copy: Copy): void {
  const { ownerId, localBackupRecoveryId: recoveryId, localBackupDurable } = copy;
  if (!recoveryId || !localBackupDurable) return;
  const isWaiting = copy.attachedMomentId === undefined && !copy.discardPending;
  const momentId = copy.target?.momentId;
  const entries = stored.read();
  const known = entries.find((entry) => entry.recoveryId === recoveryId);
  if (isWaiting ? known && known.momentId === momentId : !known) return;
  const others = entries.filter((entry) => entry !== known);
  const expiresAt = Number.MAX_SAFE_INTEGER;
  const entry = { recoveryId, ownerId, momentId, expiresAt, deletePending: false };
  write(isWaiting ? [...others, entry] : others);
}

/** Drops the entries of recordings that are gone. */
export function keepIndexed(isThere: (localId: string) => boolean): void {
  const entries = stored.read();
  const left = entries.filter(({ recoveryId }) => isThere(recordingIdOf(recoveryId)));
  if (left.length < entries.length) write(left);
}

/** The recording that a moment waits for. */
export function findIndexed(ownerId: number, momentId: number): string | undefined {
  const found = stored
    .read()
    .find((entry) => entry.momentId === momentId && entry.ownerId === ownerId);
  return found && !found.deletePending ? recordingIdOf(found.recoveryId) : undefined;
}
