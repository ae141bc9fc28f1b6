import { clamp } from '#base/clamp.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { uploadFailureMessage } from '../recording/failureMessage.ts';
import { mayPassLater } from '../recording/retryable.ts';
import { recordingParts } from './recordingParts.ts';
import {
  type FallbackMoment,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
  type CopyState,
} from './records.ts';
import { change, loadCopy, persist } from './copiesOnDisk.ts';
import { isVisible, publishNotices, copiesAtHand, registrations, runs } from './copies.ts';

type Changes = Partial<RecordingUploadRecoveryRecord>;

async function mark(recoveryId: string, changes: Changes): Promise<boolean> {
  const record = await loadCopy(recoveryId);
  if (!record) return false;
  const isSo = Object.entries(changes).every(
    ([name, value]) => record[name as keyof RecordingUploadRecoveryRecord] === value,
  );
  return (isSo && record.durable) || change(record, changes);
}

/** Another state begins without what was told of the one before. */
const enter = (recoveryId: string, state: CopyState, lastError?: string) =>
  mark(recoveryId, { state, progress: undefined, lastError });

/** Leaves the copy to the user, with what went wrong. */
export const markRecordingUploadRecoveryActionRequired = (recoveryId: string, failure?: unknown) =>
  enter(recoveryId, 'ACTION_REQUIRED', failure ? uploadFailureMessage(failure) : undefined);

/** The service is asked for the moment now, and may have it before this page hears of it. */
export const markRecordingUploadRecoveryRequest = (
  recoveryId: string,
  asset: MomentAsset,
  fallbackMoment: FallbackMoment,
) => mark(recoveryId, { asset, fallbackMoment });

export const markRecordingUploadRecoveryCloudProcessing = (recoveryId: string) =>
  enter(recoveryId, 'CLOUD_PROCESSING');

export const markRecordingUploadRecoveryMultipartUploading = (recoveryId: string) =>
  enter(recoveryId, 'MULTIPART_UPLOADING');

/** It goes on by itself as soon as it can. */
export const markRecordingUploadRecoveryWaiting = (recoveryId: string) =>
  enter(recoveryId, 'WAITING_FOR_NETWORK');

export const linkRecordingUploadRecoveryMultipart = (
  recoveryId: string,
  segmentedLocalId: string,
) => mark(recoveryId, { segmentedLocalId });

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
 * meanwhile, it is looked at again after a failure that passes, and left to the user after another.
 */
export async function endDirectRecordingUpload(
  recoveryId: string,
  failure?: unknown,
): Promise<boolean> {
  const record = await loadCopy(recoveryId);
  if (record?.state !== 'STANDBY' || runs.has(recoveryId)) return false;
  if (!mayPassLater(failure)) return markRecordingUploadRecoveryActionRequired(recoveryId, failure);
  recordingParts.lookAgain();
  return markRecordingUploadRecoveryWaiting(recoveryId);
}

export function updateRecordingUploadRecoveryProgress(recoveryId: string, fraction: number): void {
  const record = copiesAtHand.get(recoveryId);
  if (!record || !isVisible(record) || !Number.isFinite(fraction)) return;
  record.progress = clamp(fraction, 0, 1);
  publishNotices();
}

/** Nothing more is sent for now. */
export async function pauseRecordingUploadRecoveryProgress(recoveryId: string): Promise<void> {
  const record = copiesAtHand.get(recoveryId);
  if (!record || !isVisible(record)) return;
  record.progress = undefined;
  if (record.state === 'MULTIPART_UPLOADING') await markRecordingUploadRecoveryWaiting(recoveryId);
  else publishNotices();
}

export const rememberRecordingUploadCheckpoint = (
  recoveryId: string,
  uploadCheckpoint: UploadCheckpoint,
) => mark(recoveryId, { uploadCheckpoint: { ...uploadCheckpoint } });

export const rememberRecordingUploadAsset = (recoveryId: string, asset: MomentAsset) =>
  mark(recoveryId, { asset });

const isBusy = (recoveryId: string) => runs.has(recoveryId) || registrations.isBusy(recoveryId);

/** Writes a changed copy first, and shows the change only when it lasts. */
async function replace(record: RecordingUploadRecoveryRecord, changes: Changes): Promise<boolean> {
  const before = { ...record };
  Object.assign(record, changes);
  const isStored = await persist(record);
  if (!isStored) Object.assign(record, before, { durable: record.durable });
  publishNotices();
  return isStored;
}

/** The user agrees that the copy becomes a moment of its own. */
export async function confirmNewMomentRecordingRecovery(recoveryId: string): Promise<boolean> {
  if (isBusy(recoveryId)) return false;
  const record = await loadCopy(recoveryId);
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
  if (!isStored) throw new Error('Recording backup retarget could not be saved');
  return true;
}
