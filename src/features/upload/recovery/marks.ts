/*
 * Changes the state of a copy that waits for its upload: who has to act, how far it has come, and
 * which moment it belongs to. Most changes pass through `mark`, which loads the copy and skips
 * needless writes. Progress is changed in memory alone. Changes that the user agrees to go through
 * `replace` and are refused while the copy is being sent or registered.
 */
import type { MomentAsset } from '#records/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import {
  type FallbackMoment,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from './records.ts';
import {
  change,
  findRecoveryIdForMoment,
  isVisible,
  loadRecovery,
  persist,
  publishNotices,
  recoveries,
  registrations,
  runs,
} from './shelf.ts';

type Changes = Partial<RecordingUploadRecoveryRecord>;

/**
 * Gives false when there is no such copy.
 */
async function mark(recoveryId: string, changes: Changes): Promise<boolean> {
  const record = await loadRecovery(recoveryId);
  if (!record) return false;
  // Compares by identity, so a new object counts as a change even when its content is equal.
  // `rememberRecordingUploadCheckpoint` copies its argument and is therefore never skipped.
  const isSo = Object.entries(changes).every(
    ([name, value]) => record[name as keyof RecordingUploadRecoveryRecord] === value,
  );
  // A copy that is not durable goes through `change` even if nothing differs, because the disk
  // does not have it yet.
  return (isSo && record.durable) || change(record, changes);
}

/**
 * The base of the states below. Each starts from here and sets at most one flag, so cloud
 * processing, sending in parts and waiting for the network exclude one another. The undefined
 * values must be named, or an old error or progress would remain.
 */
const leftToUser = {
  manualUploadState: 'ACTION_REQUIRED',
  cloudProcessing: false,
  multipartUploading: false,
  progress: undefined,
  lastError: undefined,
  waitsForNetwork: undefined,
} satisfies Changes;

/** Leaves the copy to the user, with what went wrong. */
export const markRecordingUploadRecoveryActionRequired = (recoveryId: string, failure?: unknown) =>
  mark(recoveryId, { ...leftToUser, lastError: failure ? errorMessage(failure) : undefined });

export const markRecordingUploadRecoveryCloudProcessing = (recoveryId: string) =>
  mark(recoveryId, { ...leftToUser, cloudProcessing: true });

export const markRecordingUploadRecoveryMultipartUploading = (recoveryId: string) =>
  mark(recoveryId, { ...leftToUser, multipartUploading: true });

export const markRecordingUploadRecoveryWaitingForNetwork = (recoveryId: string) =>
  mark(recoveryId, { ...leftToUser, waitsForNetwork: true });

/**
 * Does not start from `leftToUser`, so progress and the last error stay as they are.
 */
export const linkRecordingUploadRecoveryMultipart = (
  recoveryId: string,
  segmentedLocalId: string,
) => mark(recoveryId, { segmentedLocalId, manualUploadState: 'ACTION_REQUIRED' });

/** The live session has told by now where the recording belongs, and whether its transcript is whole. */
export const setRecordingUploadRecoveryMoment = (
  recoveryId: string,
  momentId: number | undefined,
  realtimeFinalized: boolean,
) =>
  mark(
    recoveryId,
    momentId === undefined ? { realtimeFinalized } : { momentId, realtimeFinalized },
  );

/**
 * The page that made the copy no longer sends it, and the recording is not attached. Unless somebody else took it over
 * meanwhile, only the user can.
 */
export async function endDirectRecordingUpload(
  recoveryId: string,
  failure?: unknown,
): Promise<boolean> {
  const record = await loadRecovery(recoveryId);
  // Any state but `STANDBY` means that the copy was already decided about, and a run means that it
  // is being sent now.
  if (record?.manualUploadState !== 'STANDBY' || runs.has(recoveryId)) return false;
  return markRecordingUploadRecoveryActionRequired(recoveryId, failure);
}

export function updateRecordingUploadRecoveryProgress(recoveryId: string, fraction: number): void {
  const record = recoveries.get(recoveryId);
  // NaN has to be turned away here, since `Math.min` and `Math.max` would pass it on. Finite
  // values are clamped: 1.2 becomes 1, and -0.1 becomes 0.
  if (!record || !isVisible(record) || !Number.isFinite(fraction)) return;
  record.progress = Math.min(1, Math.max(0, fraction));
  record.waitsForNetwork = undefined;
  publishNotices();
}

export async function pauseRecordingUploadRecoveryProgress(recoveryId: string): Promise<void> {
  const record = recoveries.get(recoveryId);
  if (!record || !isVisible(record) || record.cloudProcessing) return;
  // An upload in parts goes back to the user, while a direct one with known progress, even 0,
  // waits for the network. That second change is not written to the disk.
  if (record.multipartUploading) await markRecordingUploadRecoveryActionRequired(recoveryId);
  else if (record.progress !== undefined) {
    Object.assign(record, { progress: undefined, waitsForNetwork: true });
    publishNotices();
  }
}

export const rememberRecordingUploadCheckpoint = (
  recoveryId: string,
  uploadCheckpoint: UploadCheckpoint,
) => mark(recoveryId, { uploadCheckpoint: { ...uploadCheckpoint } });

export const rememberRecordingUploadAsset = (recoveryId: string, asset: MomentAsset) =>
  mark(recoveryId, { asset });

export async function rememberManagedRecordingUploadAsset(
  momentId: number,
  asset: MomentAsset,
): Promise<void> {
  // The caller knows only the moment. Without a copy for it, nothing is remembered.
  const recoveryId = findRecoveryIdForMoment(momentId);
  if (recoveryId) await rememberRecordingUploadAsset(recoveryId, asset);
}

const isBusy = (recoveryId: string) => runs.has(recoveryId) || registrations.has(recoveryId);

/** Writes a changed copy first, and shows the change only when it lasts. */
async function replace(record: RecordingUploadRecoveryRecord, changes: Changes): Promise<boolean> {
  const before = { ...record };
  Object.assign(record, changes);
  const isStored = await persist(record);
  // `durable` keeps its value from after the write, not the one copied before it.
  if (!isStored) Object.assign(record, before, { durable: record.durable });
  publishNotices();
  return isStored;
}

/** The user agrees that the copy becomes a moment of its own. */
export async function confirmNewMomentRecordingRecovery(recoveryId: string): Promise<boolean> {
  if (isBusy(recoveryId)) return false;
  const record = await loadRecovery(recoveryId);
  // Loading waits, and a run or a registration may have begun meanwhile, so this is checked a
  // second time.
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
  const record = await loadRecovery(recoveryId);
  if (!record || isBusy(recoveryId) || record.ownerId !== ownerId || record.attached) return false;
  // With neither sound nor an uploaded asset, there is nothing to put into another moment.
  if (record.file.size === 0 && !record.asset) return false;
  // Lets a repeated call through. The first call for moment 7 clears `momentId`, so the second no
  // longer finds 7, but it finds the same idempotency key. `force` accepts another key, yet not a
  // copy that belongs to a different moment.
  const isSameRetarget =
    record.momentId === undefined &&
    (force || record.fallbackMoment?.idempotencyKey === fallbackMoment.idempotencyKey);
  if (record.momentId !== expectedMomentId && !isSameRetarget) return false;
  const isStored = await replace(record, {
    momentId: undefined,
    fallbackMoment,
    newMomentConfirmed: false,
    realtimeFinalized: false,
    manualUploadState: 'ACTION_REQUIRED',
  });
  // Thrown, so that a failed write differs from a refusal, which gives false.
  if (!isStored) throw new Error('Recording backup retarget could not be saved');
  return true;
}
