import { isId } from '#base/isId.ts';
import { randomUuid } from '#base/random.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#i18n/texts.ts';
import { type FallbackMoment, type RecordingUploadRecoveryRecord, type CopyState } from './copy.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { currentOwnerId, publishNotices, copiesAtHand, registrations } from './copiesAtHand.ts';
import { findCopy, persist } from './copiesOnDisk.ts';

export interface RecordingUploadRecoveryInput {
  /** For whoever must know it before the copy is there. */
  recoveryId?: string;
  /** Take it at the start of the recording: at its end the user may have signed out. */
  ownerId: number;
  momentId?: number;
  file: File;
  durationSec: number;
  fallbackMoment?: Omit<FallbackMoment, 'idempotencyKey'> & { idempotencyKey?: string };
  /** Without one it waits for its turn. */
  state?: CopyState;
  segmentedLocalId?: string;
  realtimeFinalized?: boolean;
  asset?: MomentAsset;
  /** Of an upload that its page has begun. */
  uploadCheckpoint?: UploadCheckpoint;
}

export interface RecordingUploadRecoveryRegistration {
  recoveryId: string;
  /** Only then may the recorder let go of the audio. */
  durable: boolean;
  checkpoint: UploadCheckpoint;
}

function checkInput({ ownerId, momentId, file, asset }: RecordingUploadRecoveryInput) {
  if (!isId(ownerId)) throw new Error(t('errors.recordingRecoveryUserUnavailable'));
  if (momentId !== undefined && !isId(momentId)) throw new Error('Invalid recovery moment ID');
  if (file.size === 0 && !asset) throw new Error(t('errors.noAudioCaptured'));
}

const withKey = (moment: RecordingUploadRecoveryInput['fallbackMoment']) =>
  moment && { ...moment, idempotencyKey: moment.idempotencyKey || randomUuid() };

const registrationOf = (record: RecordingUploadRecoveryRecord) => ({
  recoveryId: record.recoveryId,
  durable: record.durable,
  checkpoint: { ...record.uploadCheckpoint },
});

/** Brings a copy that is there already up to date; its file stays. */
async function merge(
  record: RecordingUploadRecoveryRecord,
  input: RecordingUploadRecoveryInput,
): Promise<void> {
  const needsUser = input.state === 'ACTION_REQUIRED' && record.state !== 'ACTION_REQUIRED';
  if (needsUser) record.state = 'ACTION_REQUIRED';
  if (needsUser || !record.durable) await persist(record);
}

function createRecord(recoveryId: string, input: RecordingUploadRecoveryInput) {
  const fallbackMoment = withKey(input.fallbackMoment);
  if (input.momentId === undefined && !fallbackMoment)
    throw new Error('Fallback moment metadata is required');
  const { ownerId, momentId, file, durationSec, asset, segmentedLocalId } = input;
  const record: RecordingUploadRecoveryRecord = {
    recoveryId,
    ownerId,
    momentId,
    file,
    durationSec,
    asset,
    segmentedLocalId,
    fallbackMoment,
    newMomentConfirmed: false,
    uploadCheckpoint: input.uploadCheckpoint ?? newUploadCheckpoint(),
    attached: false,
    tries: 0,
    state: input.state ?? 'WAITING_FOR_NETWORK',
    realtimeFinalized: input.realtimeFinalized === true,
    partial: false,
    createdAt: Date.now(),
    durable: false,
  };
  return record;
}

async function store(
  recoveryId: string,
  input: RecordingUploadRecoveryInput,
): Promise<RecordingUploadRecoveryRegistration> {
  const existing = await findCopy(recoveryId);
  if (existing) {
    const { ownerId, segmentedLocalId, file } = existing;
    if (ownerId !== input.ownerId || segmentedLocalId !== input.segmentedLocalId)
      throw new Error('Recording recovery identity conflict');
    if (input.file.size > file.size)
      return storeInTurn(`${recoveryId}-bytes-${input.file.size}`, input);
  }
  const record = existing ?? createRecord(recoveryId, input);
  // What nobody is signed in for stays on the disk; only if it could not get there must the memory keep it.
  copiesAtHand.set(recoveryId, record);
  if (existing) await merge(record, input);
  else {
    void navigator.storage?.persist?.().catch(() => {});
    await persist(record);
  }
  if (currentOwnerId() !== record.ownerId) {
    record.state = 'WAITING_FOR_NETWORK';
    if (record.durable && (await persist(record))) copiesAtHand.delete(recoveryId);
  }
  publishNotices();
  return registrationOf(record);
}

const storeInTurn = (recoveryId: string, input: RecordingUploadRecoveryInput) =>
  registrations.inTurn(() => store(recoveryId, input), recoveryId);

/** Keeps a recording on this device until a moment holds its audio. */
export async function registerRecordingUploadRecovery(
  input: RecordingUploadRecoveryInput,
): Promise<RecordingUploadRecoveryRegistration> {
  checkInput(input);
  const { segmentedLocalId } = input;
  const { recoveryId = randomUuid() } = segmentedLocalId
    ? { recoveryId: `segmented-recording-${segmentedLocalId}` }
    : input;
  return storeInTurn(recoveryId, input);
}

/** What is kept of the same recording in pieces. */
interface RecordingPieces {
  readonly localId: string;
  linkLocalBackup(recoveryId: string, isDurable: boolean): Promise<void>;
}

/** Keeps a whole copy of a recording beside its pieces. `onStored` hears first: a full disk may refuse to tell the pieces. */
export async function keepCopy(
  input: Omit<RecordingUploadRecoveryInput, 'segmentedLocalId'>,
  pieces?: RecordingPieces,
  onStored?: (kept: RecordingUploadRecoveryRegistration) => void,
): Promise<RecordingUploadRecoveryRegistration> {
  const kept = await registerRecordingUploadRecovery({
    ...input,
    segmentedLocalId: pieces?.localId,
  });
  onStored?.(kept);
  await pieces?.linkLocalBackup(kept.recoveryId, kept.durable);
  return kept;
}
