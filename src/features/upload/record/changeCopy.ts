/*
 * Records on a recording's copy what the live session, the upload and the user decide about it.
 * Apart from progress, each change first gets the copy through `loadCopy`, so one that the
 * signed-in user may not see stays untouched. Marks from session and upload go through `change`,
 * which keeps them in memory even if the disk refuses; the two decisions about a new moment go
 * through `replace`, which takes them back then.
 */
import { clamp } from '#base/clamp.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import {
  type FallbackMoment,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from './copy.ts';
import { change, loadCopy, persist } from './copiesOnDisk.ts';
import {
  busyCopies,
  isVisible,
  publishNotices,
  copiesAtHand,
  registrations,
} from './copiesAtHand.ts';

type Changes = Partial<RecordingUploadRecoveryRecord>;

async function mark(recoveryId: string, changes: Changes): Promise<boolean> {
  const record = await loadCopy(recoveryId);
  return record !== undefined && change(record, changes);
}

/**
 * The live session has told by now where the recording belongs, and whether its transcript is whole: from here on its
 * sound may go there.
 */
export const setRecordingUploadRecoveryMoment = (
  recoveryId: string,
  momentId: number | undefined,
  realtimeFinalized: boolean,
) =>
  mark(recoveryId, {
    ...(momentId !== undefined && { momentId }),
    realtimeFinalized,
    state: 'WAITING_FOR_NETWORK',
  });

/**
 * Stays in memory, as progress is left out of what is written. A fraction of 1.2 shows as 1, and
 * NaN leaves the last value standing.
 */
export function updateRecordingUploadRecoveryProgress(recoveryId: string, fraction: number): void {
  const record = copiesAtHand.get(recoveryId);
  if (!record || !isVisible(record) || !Number.isFinite(fraction)) return;
  record.progress = clamp(fraction, 0, 1);
  publishNotices();
}

/**
 * The spread makes a new object, which `change` never finds equal to the old one, so a checkpoint
 * is written even if the caller altered and passed the same object again.
 */
export const rememberRecordingUploadCheckpoint = (
  recoveryId: string,
  uploadCheckpoint: UploadCheckpoint,
) => mark(recoveryId, { uploadCheckpoint: { ...uploadCheckpoint } });

export const rememberRecordingUploadAsset = (recoveryId: string, asset: MomentAsset) =>
  mark(recoveryId, { asset });

const isBusy = (recoveryId: string) =>
  busyCopies.has(recoveryId) || registrations.isBusy(recoveryId);

/** Writes a changed copy first, and shows the change only when it lasts. */
async function replace(record: RecordingUploadRecoveryRecord, changes: Changes): Promise<boolean> {
  const before = { ...record };
  // `persist` serializes the record itself when its turn comes, so the changes must be in it
  // before the write.
  Object.assign(record, changes);
  const isStored = await persist(record);
  // `durable` keeps what `persist` has just found out: after a failed write it is false, and the
  // old true would claim a copy on disk.
  if (!isStored) Object.assign(record, before, { durable: record.durable });
  publishNotices();
  return isStored;
}

/** The user agrees that the copy becomes a moment of its own. */
export async function confirmNewMomentRecordingRecovery(recoveryId: string): Promise<boolean> {
  if (isBusy(recoveryId)) return false;
  const record = await loadCopy(recoveryId);
  // Asks again, as the copy may have become busy while it was loading.
  if (!record || isBusy(recoveryId)) return false;
  return !needsNewMomentConfirmation(record) || replace(record, { newMomentConfirmed: true });
}

/** The moment of the copy is gone: it becomes another one, if the user agrees. */
export async function retargetRecordingUploadRecovery(
  recoveryId: string,
  {
    ownerId,
    expectedMomentId,
    fallbackMoment,
    force = false,
  }: { ownerId: number; expectedMomentId: number; fallbackMoment: FallbackMoment; force?: boolean },
): Promise<boolean> {
  if (isBusy(recoveryId)) return false;
  const record = await loadCopy(recoveryId);
  if (!record || isBusy(recoveryId) || record.ownerId !== ownerId || record.attached) return false;
  if (record.file.size === 0 && !record.asset) return false;
  // A repeated call finds the moment cleared already. With 7 expected, the first call turns 7 into
  // undefined; the second passes with the same key, or with `force`. A copy that belongs to 9 is
  // refused even then.
  const isSameRetarget =
    record.momentId === undefined &&
    (force || record.fallbackMoment?.idempotencyKey === fallbackMoment.idempotencyKey);
  if (record.momentId !== expectedMomentId && !isSameRetarget) return false;
  const isStored = await replace(record, {
    momentId: undefined,
    fallbackMoment,
    newMomentConfirmed: false,
    realtimeFinalized: false,
    progress: undefined,
    state: 'ACTION_REQUIRED',
  });
  // False means that the retarget was refused, an error that it was allowed but not written;
  // `replace` has undone it by then.
  if (!isStored) throw new Error('Recording backup retarget could not be saved');
  return true;
}
