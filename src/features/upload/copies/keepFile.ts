import { createSerialQueue } from '#base/createSerialQueue.ts';
import { isId } from '#base/isId.ts';
import { randomUuid } from '#base/random.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#i18n/texts.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { heldFiles, tellSafe } from './copyCache.ts';
import { storedFiles } from './fileDatabase.ts';
import { fileIdOf } from './fileIds.ts';
import { CaptureClaim } from './captureClaim.ts';
import { recordings } from './copyStore.ts';
import { currentPeriod } from './period.ts';
import { dropUploadedPartBlobs } from './piecesDatabase.ts';
import type { FallbackMoment, Copy, RecordingTarget } from './copy.ts';
import { fileOf, copyOfFile, storedFileOf } from './storedFile.ts';

export interface WholeFile {
  /** Of a recording that has pieces, or that somebody must know before. */
  localId?: string;
  /** Take it at the start of the recording: at its end the user may have signed out. */
  ownerId: number;
  momentId?: number;
  file: File;
  durationSec: number;
  fallbackMoment?: Omit<FallbackMoment, 'idempotencyKey'> & { idempotencyKey?: string };
  realtimeFinalized?: boolean;
  /** Its page will say more about where it belongs. */
  isUnderWay?: boolean;
  /** Of an upload that its page has begun. */
  uploadCheckpoint?: UploadCheckpoint;
}

export interface KeptFile {
  /** Of the recording. */
  localId: string;
  /** Only then may the recorder let go of the audio. */
  durable: boolean;
}

const turns = createSerialQueue();

function targetOf({ momentId, fallbackMoment, realtimeFinalized }: WholeFile): Copy['target'] {
  if (momentId === undefined && !fallbackMoment)
    throw new Error('Fallback moment metadata is required');
  const fallback = fallbackMoment && {
    ...fallbackMoment,
    idempotencyKey: fallbackMoment.idempotencyKey || randomUuid(),
  };
  return { momentId, fallback, realtimeFinalized: realtimeFinalized === true };
}

/** Writes the file to the disk, or keeps it in memory, and notes which. Whether the disk has it. */
export async function storeFile(copy: Copy, file: File, isNew = false): Promise<boolean> {
  const { localId } = copy;
  const about = { localBackupRecoveryId: fileIdOf(localId), localBackupSizeBytes: file.size };
  const localBackupDurable = await storedFiles.put(storedFileOf({ ...copy, ...about }, file)).then(
    () => true,
    () => false,
  );
  // Another window has seen a record without sound, and may have dropped it. What this one deletes is held no more.
  const isOnlyHere = isNew || heldFiles.has(localId);
  if (localBackupDurable) heldFiles.delete(localId);
  else heldFiles.set(localId, file);
  const changes = { ...about, localBackupDurable };
  const isMissing = isNew || !(await recordings.change(localId, () => changes));
  if (isMissing && isOnlyHere) await recordings.keep({ ...copy, ...changes });
  else if (isMissing) {
    // It has been thrown away meanwhile.
    await storedFiles.delete(about.localBackupRecoveryId);
    await recordings.delete(localId);
  }
  if (!localBackupDurable) return false;
  // What was sent need not be kept twice.
  await dropUploadedPartBlobs(localId).catch(() => {});
  tellSafe(localId);
  return true;
}

/** Other windows leave it alone until this page has said where it belongs, or its user has gone. */
async function claim(localId: string): Promise<void> {
  const { signal } = currentPeriod().end;
  const taken = new CaptureClaim(localId);
  await taken.take();
  if (signal.aborted) await taken.release();
  else signal.addEventListener('abort', () => void taken.release());
}

/** The file is all that there is of the recording. */
async function keepAlone(localId: string, input: WholeFile): Promise<boolean> {
  const { ownerId, file, durationSec, isUnderWay = false, uploadCheckpoint } = input;
  const target = targetOf(input);
  // A recorder still has its claim when its user has cleared the device meanwhile.
  if (isUnderWay && !currentPeriod().live.has(localId)) await claim(localId);
  const copy = {
    ...copyOfFile({ localId, ownerId, file, durationSec, target }),
    uploadCheckpoint,
    attachmentTargetConfirmed: !isUnderWay,
  };
  return storeFile(copy, file, true);
}

/** The copy has pieces, or another file: the longest one counts. */
async function keepLongest(known: Copy, input: WholeFile): Promise<boolean> {
  const { localId, localBackupDurable, localBackupSizeBytes = 0 } = known;
  const { file, durationSec, isUnderWay = false } = input;
  const target = known.target ?? targetOf(input);
  await recordings.change(localId, ({ durationMs, attachmentTargetConfirmed }) => ({
    target,
    durationMs: durationMs || Math.round(durationSec * 1000),
    attachmentTargetConfirmed: attachmentTargetConfirmed || !isUnderWay,
  }));
  if (file.size > localBackupSizeBytes) return storeFile(known, file);
  return localBackupDurable || storeFile(known, heldFiles.get(localId) ?? file);
}

/** Keeps a recording as one file on this device until a moment holds its audio. */
export async function keepFile(input: WholeFile): Promise<KeptFile> {
  const { ownerId, momentId, file, localId = `recovery-${randomUuid()}` } = input;
  if (!isId(ownerId)) throw new Error(t('errors.recordingRecoveryUserUnavailable'));
  if (momentId !== undefined && !isId(momentId)) throw new Error('Invalid recovery moment ID');
  if (file.size === 0) throw new Error(t('errors.noAudioCaptured'));
  void navigator.storage?.persist?.().catch(() => {});
  return turns.inTurn(async () => {
    const known = await recordings.get(localId);
    if (known && known.ownerId !== ownerId) throw new Error('Recording recovery identity conflict');
    const durable = await (known ? keepLongest(known, input) : keepAlone(localId, input));
    return { localId, durable };
  }, localId);
}

/** Writes the files that only this page holds: there may be room for them by now. */
export async function storeFilesAgain(): Promise<void> {
  const storeAgain = async (localId: string) => {
    const copy = await recordings.get(localId);
    const file = heldFiles.get(localId);
    if (copy && file) await storeFile(copy, file);
  };
  await Promise.all(
    [...heldFiles.keys()].map((localId) => turns.inTurn(() => storeAgain(localId), localId)),
  );
}

/** The whole file of a recording, as far as there is one. */
export async function readFile(copy: Copy): Promise<File | undefined> {
  const { localId, localBackupRecoveryId: fileId } = copy;
  const held = heldFiles.get(localId);
  if (held || !fileId) return held;
  const stored = await storedFiles.get(fileId);
  return stored && fileOf(stored);
}

/** The same, for whoever cannot go on without it. */
export async function requireFile(copy: Copy): Promise<File> {
  const file = await readFile(copy);
  if (!file) throw new PermanentUploadError(t('errors.recordingRecoveryUnavailable'));
  return file;
}

export async function readFileOf(localId: string): Promise<File | undefined> {
  const copy = await recordings.get(localId);
  return copy && readFile(copy);
}

/** The live session has told by now where the sound belongs, and whether its transcript is whole: from here on it may go there. */
export async function setTarget(localId: string, target: RecordingTarget): Promise<void> {
  await recordings.change(localId, () => ({ target, attachmentTargetConfirmed: true }));
  await currentPeriod().live.get(localId)?.release();
}
