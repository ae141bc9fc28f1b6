import { fileWithAudioExtension } from '#features/microphone/audio/fileNames.ts';
import type { CaptureRecorder } from '#features/microphone/captureShapes.ts';
import {
  createNativeLocalRecordingFile,
  type LocalRecordingFile,
} from '#features/microphone/native/localFile.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { managedSound } from '#features/realtime/transcription.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import {
  prepareSegmentedRecordingCapture,
  type SegmentedRecordingCapture,
} from '#features/upload/capture/segmentedCapture.ts';
import { discardReplaced } from '#features/upload/desktop/interruptedFiles.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { createFolderFile, type FolderFile } from './folderFile.ts';
import { MemoryCopy } from './memoryCopy.ts';

/** The data from which the copies of a recording are created. */
export interface LocalCopyPlan {
  ownerId?: number;
  identity: RecordingIdentity;
  startedAt: Date;
  encoder: Pick<CaptureRecorder, 'mimeType' | 'stream'>;
  filename: string;
  /** Idempotency key of the copy. It differs from the key of the moment if an earlier recording is continued. */
  idempotencyKey: string;
  /** The moment of the recording, if it exists already. */
  momentId?: number;
  isOfConference: boolean;
  /** Whether the phone's own recorder is used, which delivers the whole file only at the end. */
  isOnPhone: boolean;
  onStage(stage: string): void;
  /** Called with a warning while new sound is only in memory, and again with `isOver` when the disk has all sound. */
  onWarning(warning: string, isOver: boolean): void;
  /** Called when this device can't hold more sound. The recording must pause then. */
  onFull(error: string): void;
}

const memoryLimit = 128 * 1024 * 1024;
const conferenceSegmentMs = 15_000;
/** The longest wait for the shell or the database. */
const patienceMs = 15_000;
/** How many chunks may wait for the disk before the disk counts as late. */
const chunksInFlight = 5;

/**
 * The copies that this device keeps of a recording. New sound is added to them every second. The copy on the disk is
 * either `folderFile` or `pieces`.
 */
export class LocalCopies {
  capturedBytes = 0;
  readonly memory: MemoryCopy;
  /** The file in the user's folder. Set in the desktop shell, unless the folder is missing. */
  folderFile?: FolderFile;
  #brokenFile?: FolderFile;
  /** The copy in the browser's storage, which is uploaded during the recording. */
  pieces?: SegmentedRecordingCapture;
  /** An additional file of the mobile shell. */
  shellFile?: LocalRecordingFile;

  constructor(private readonly plan: LocalCopyPlan) {
    this.memory = new MemoryCopy(plan.isOnPhone ? Infinity : memoryLimit);
  }

  /**
   * Returns how often the encoder should deliver sound, in milliseconds. Undefined for the phone's own recorder, which
   * delivers the whole file at the end.
   */
  get sliceMs(): number | undefined {
    return this.plan.isOnPhone ? undefined : 1000;
  }

  /** Whether the disk has all sound, except for the last seconds. */
  get isOnDisk(): boolean {
    const copy = this.pieces?.primary ?? this.folderFile;
    return copy !== undefined && copy.unwrittenChunks <= chunksInFlight;
  }

  add(chunk: Blob): void {
    if (chunk.size === 0) return;
    this.capturedBytes += chunk.size;
    this.shellFile?.append(chunk).catch(() => this.#dropShellFile());
    this.pieces?.appendPrimaryChunk(chunk);
    this.memory.add(chunk);
    this.folderFile?.add(chunk).catch(({ message }: Error) => {
      // The drive may have been removed. Continue as long as the memory holds the whole recording.
      if (!this.memory.isWhole) this.plan.onFull(message || t('errors.chunkSaveFailed'));
      else if (!this.isOnDisk) this.plan.onWarning(t('errors.folderSilent'), false);
    });
  }

  /** Assigns all copies to the moment of the recording. */
  assignMoment(momentId: number): void {
    this.pieces?.setTarget({ momentId }).catch(reportUnexpectedError);
    this.folderFile?.assignMoment(momentId);
  }

  /** Returns the whole recording from the disk, or from memory if the disk can't be read. */
  async wholeFile(): Promise<File> {
    if (!this.pieces) return this.#fileFromMemory();
    try {
      return await this.pieces.stop().localRecording();
    } catch (failure) {
      if (!this.memory.isWhole) throw failure;
      return this.#fileFromMemory();
    }
  }

  /** Returns the whole recording from memory. Throws if the memory has only a part. */
  #fileFromMemory(): File {
    const { encoder, startedAt, identity } = this.plan;
    const recorded = this.memory.toBlob(encoder.mimeType);
    return fileWithAudioExtension(recorded, recordingFileName(startedAt, identity));
  }

  #dropShellFile(): void {
    void this.shellFile?.discard();
    this.shellFile = undefined;
  }

  /**
   * Stops using the file in the user's folder if the file can't be completed and the memory has the whole recording.
   */
  async leaveBrokenFile(): Promise<void> {
    try {
      await this.folderFile?.write();
    } catch {
      if (!this.memory.isWhole) return;
      this.#brokenFile = this.folderFile;
      this.folderFile = undefined;
    }
  }

  /** Deletes the incomplete file in the user's folder after the recording has been stored elsewhere. */
  discardBrokenFile(): void {
    if (this.#brokenFile) discardReplaced(this.#brokenFile.store, this.#brokenFile.id);
  }

  /** Completes the file of the mobile shell. Doesn't wait for it long, because there are other copies. */
  async finishShellFile(): Promise<void> {
    const finished = this.shellFile?.finalize();
    if (finished)
      await withTimeout(finished, patienceMs, 'The shell has not completed the file in time').catch(
        () => {},
      );
    this.shellFile = undefined;
  }

  /** Deletes the copies of a recording that never began. */
  discard(): void {
    this.#dropShellFile();
    void this.pieces?.abort();
    this.folderFile?.discard();
  }
}

function beginFolderFile(plan: LocalCopyPlan): Promise<FolderFile | undefined> {
  const { filename, encoder, identity, idempotencyKey, ownerId, momentId } = plan;
  const { title, occurredAt } = identity;
  const owner = ownerId === undefined ? undefined : String(ownerId);
  const { mimeType } = encoder;
  const input = { filename, mimeType, title, occurredAt, idempotencyKey, ownerId: owner };
  return createFolderFile(input, momentId, () => plan.onWarning(t('errors.folderSilent'), true));
}

async function preparePieces(
  plan: LocalCopyPlan,
  memory: MemoryCopy,
): Promise<SegmentedRecordingCapture> {
  const { ownerId, encoder, filename, startedAt, idempotencyKey, momentId } = plan;
  const warning = t('errors.recordingRecoveryStorageFailed');
  const preparing = prepareSegmentedRecordingCapture({
    ownerId: ownerId!,
    stream: encoder.stream,
    mimeType: encoder.mimeType,
    filename,
    startedAt,
    idempotencyKey,
    target: { momentId, fallback: plan.identity },
    managed: managedSound(),
    independentSegmentDurationMs: plan.isOfConference ? conferenceSegmentMs : undefined,
    onPersistenceError(failure) {
      reportUnexpectedError(failure);
      // The disk may have room again soon. Continue as long as the memory holds the whole recording.
      if (memory.isWhole) plan.onWarning(warning, false);
      else plan.onFull(t('errors.chunkSaveFailed'));
    },
    onAllWritten: () => plan.onWarning(warning, true),
  });
  try {
    return await withTimeout(preparing, patienceMs, 'The database has not answered in time');
  } catch (failure) {
    // If the copy is ready after the timeout, it isn't used, so delete it.
    preparing.then((pieces) => pieces.abort()).catch(() => {});
    reportUnexpectedError(failure);
    throw new UserFacingError(t('errors.createLocalFile'));
  }
}

/** Creates the copies of a recording. No sound is captured before this has succeeded. */
export async function openLocalCopies(plan: LocalCopyPlan): Promise<LocalCopies> {
  const copies = new LocalCopies(plan);
  if (plan.isOnPhone) return copies;
  plan.onStage('local_file');
  copies.shellFile = createNativeLocalRecordingFile(plan.filename, plan.encoder.mimeType);
  plan.onStage('local_storage');
  try {
    copies.folderFile = await beginFolderFile(plan);
    if (!copies.folderFile) copies.pieces = await preparePieces(plan, copies.memory);
    return copies;
  } catch (failure) {
    copies.discard();
    throw failure;
  }
}
