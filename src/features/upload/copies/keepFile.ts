import { createSerialQueue } from '#base/createSerialQueue.ts';
import { isId } from '#base/isId.ts';
import { randomUuid } from '#base/random.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#i18n/texts.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { CaptureClaim, isCapturedHere, releaseClaim } from './captureClaim.ts';
import type { FallbackMoment, Copy, RecordingTarget } from './copy.ts';
import { idsOfFilesInMemory, inMemory, keepInMemory, notifyRecordingSafe } from './copyCache.ts';
import { recordings } from './copyStore.ts';
import { storedFiles } from './fileDatabase.ts';
import { fileIdOf } from './fileIds.ts';
import { currentPeriod } from './period.ts';
import { dropUploadedPartBlobs } from './piecesDatabase.ts';
import { fileOf, copyOfFile, storedFileOf } from './storedFile.ts';

export interface WholeFile {
  /** Needed if the recording already has pieces, or if the caller must know the id in advance. */
  localId?: string;
  /** User who started the recording. At its end, that user may have signed out. */
  ownerId: number;
  momentId?: number;
  file: File;
  durationSec: number;
  fallbackMoment?: Omit<FallbackMoment, 'idempotencyKey'> & { idempotencyKey?: string };
  realtimeFinalized?: boolean;
  /** Set when the file must not be uploaded before the page calls `setTarget`. */
  waitsForTarget?: boolean;
  /** Progress of an upload that the page has already started. */
  uploadCheckpoint?: UploadCheckpoint;
}

export interface KeptFile {
  /** Id of the recording. */
  localId: string;
  /** Whether the file is on the disk. Only then may the page discard its audio. */
  durable: boolean;
}

/** Changes to the file of a recording run one after another. */
const fileChanges = createSerialQueue();

function targetOf({ momentId, fallbackMoment, realtimeFinalized }: WholeFile): Copy['target'] {
  if (momentId === undefined && !fallbackMoment)
    throw new Error('Fallback moment metadata is required');
  const fallback = fallbackMoment && {
    ...fallbackMoment,
    idempotencyKey: fallbackMoment.idempotencyKey || randomUuid(),
  };
  return { momentId, fallback, realtimeFinalized: realtimeFinalized === true };
}

/** Writes the whole file to the disk. Returns the changes to the record, which say whether this was possible. */
async function writeFile(copy: Copy, file: File) {
  const localBackupRecoveryId = fileIdOf(copy.localId);
  const fileFields = { localBackupRecoveryId, localBackupSizeBytes: file.size };
  const localBackupDurable = await storedFiles
    .put(storedFileOf({ ...copy, ...fileFields }, file))
    .then(
      () => true,
      () => false,
    );
  return { ...fileFields, localBackupDurable };
}

/** Writes the whole file to the disk, or keeps it in memory if that fails. Returns whether the file is on the disk. */
export async function storeFile(copy: Copy, file: File, isNew = false): Promise<boolean> {
  const { localId } = copy;
  const changes = await writeFile(copy, file);
  const isOnDisk = changes.localBackupDurable;
  const wasOnlyInMemory = inMemory(localId).unwrittenFile !== undefined;
  keepInMemory(localId, { unwrittenFile: isOnDisk ? undefined : file });
  const hasRecord = !isNew && (await recordings.change(localId, () => changes)) !== undefined;
  // If the file was only in this page's memory, another window may have deleted the record as empty, so add it again.
  if (!hasRecord && (isNew || wasOnlyInMemory)) await recordings.keep({ ...copy, ...changes });
  else if (!hasRecord) {
    // The recording was deleted while its file was being written.
    await storedFiles.delete(changes.localBackupRecoveryId);
    await recordings.delete(localId);
  }
  if (!isOnDisk) return false;
  // The whole file also contains the uploaded parts, so delete the parts.
  await dropUploadedPartBlobs(localId).catch(() => {});
  notifyRecordingSafe(localId);
  return true;
}

/** Keeps other windows from uploading the file until this page has called `setTarget`, or its user has signed out. */
async function claimUntilTarget(localId: string): Promise<void> {
  const { signal } = currentPeriod().end;
  const claim = new CaptureClaim(localId);
  await claim.take();
  if (signal.aborted) await claim.release();
  else signal.addEventListener('abort', () => void claim.release());
}

/** Stores the file of a recording that has no record yet. */
async function keepFirstFile(localId: string, input: WholeFile): Promise<boolean> {
  const { ownerId, file, durationSec, waitsForTarget = false, uploadCheckpoint } = input;
  const target = targetOf(input);
  // If the user has cleared the browser's data, the record is missing, but this page may still hold the claim.
  if (waitsForTarget && !isCapturedHere(localId)) await claimUntilTarget(localId);
  const copy = {
    ...copyOfFile({ localId, ownerId, file, durationSec, target }),
    uploadCheckpoint,
    attachmentTargetConfirmed: !waitsForTarget,
  };
  return storeFile(copy, file, true);
}

/** Stores a file of a recording, unless a longer file of the same recording is already stored. */
async function keepLongestFile(copy: Copy, input: WholeFile): Promise<boolean> {
  const { localId, localBackupDurable, localBackupSizeBytes = 0 } = copy;
  const { file, durationSec, waitsForTarget = false } = input;
  const target = copy.target ?? targetOf(input);
  await recordings.change(localId, ({ durationMs, attachmentTargetConfirmed }) => ({
    target,
    durationMs: durationMs || Math.round(durationSec * 1000),
    attachmentTargetConfirmed: attachmentTargetConfirmed || !waitsForTarget,
  }));
  if (file.size > localBackupSizeBytes) return storeFile(copy, file);
  return localBackupDurable || storeFile(copy, inMemory(localId).unwrittenFile ?? file);
}

/** Stores a recording as one file on this device until the audio has been added to a moment. */
export async function keepFile(input: WholeFile): Promise<KeptFile> {
  const { ownerId, momentId, file, localId = `recovery-${randomUuid()}` } = input;
  if (!isId(ownerId)) throw new Error(t('errors.recordingRecoveryUserUnavailable'));
  if (momentId !== undefined && !isId(momentId)) throw new Error('Invalid recovery moment ID');
  if (file.size === 0) throw new Error(t('errors.noAudioCaptured'));
  void navigator.storage?.persist?.().catch(() => {});
  return fileChanges.inTurn(async () => {
    const copy = await recordings.get(localId);
    if (copy && copy.ownerId !== ownerId) throw new Error('Recording recovery identity conflict');
    const durable = await (copy ? keepLongestFile(copy, input) : keepFirstFile(localId, input));
    return { localId, durable };
  }, localId);
}

/** Tries again to write the files that are only in this page's memory. The disk may have room now. */
export async function storeFilesAgain(): Promise<void> {
  const storeAgain = async (localId: string) => {
    const copy = await recordings.get(localId);
    const { unwrittenFile } = inMemory(localId);
    if (copy && unwrittenFile) await storeFile(copy, unwrittenFile);
  };
  await Promise.all(
    idsOfFilesInMemory().map((localId) => fileChanges.inTurn(() => storeAgain(localId), localId)),
  );
}

/** Returns the whole file of a recording, or undefined if there is none. */
export async function readFile(copy: Copy): Promise<File | undefined> {
  const { localId, localBackupRecoveryId: fileId } = copy;
  const { unwrittenFile } = inMemory(localId);
  if (unwrittenFile || !fileId) return unwrittenFile;
  const stored = await storedFiles.get(fileId);
  return stored && fileOf(stored);
}

/** Returns the whole file of a recording. Throws if there is none. */
export async function requireFile(copy: Copy): Promise<File> {
  const file = await readFile(copy);
  if (!file) throw new PermanentUploadError(t('errors.recordingRecoveryUnavailable'));
  return file;
}

export async function readFileOf(localId: string): Promise<File | undefined> {
  const copy = await recordings.get(localId);
  return copy && readFile(copy);
}

/** Sets the final target of a recording. Afterwards, any window may upload the recording. */
export async function setTarget(localId: string, target: RecordingTarget): Promise<void> {
  await recordings.change(localId, () => ({ target, attachmentTargetConfirmed: true }));
  await releaseClaim(localId);
}
