import { singleFlight } from '#base/singleFlight.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { CaptureRecorder } from '#features/microphone/captureShapes.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { discardReplaced, holdLocalRecording } from '#features/upload/desktop/interruptedFiles.ts';
import { managedSound } from '#features/realtime/transcription.ts';
import type { SegmentedRecordingFinish } from '#features/upload/capture/captureFinish.ts';
import {
  prepareSegmentedRecordingCapture,
  type SegmentedRecordingCapture,
} from '#features/upload/capture/segmentedCapture.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#i18n/texts.ts';
import { fileWithAudioExtension } from '#features/microphone/audio/fileNames.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import {
  createNativeLocalRecordingFile,
  type LocalRecordingFile,
} from '#features/microphone/native/localFile.ts';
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
  /** Called with true when the user's folder has stored all sound, and with false if the folder doesn't respond. */
  onFolder(hasAnswered: boolean): void;
  /** Called when this device can't store more sound. The recording must pause then. */
  onFull(error: string): void;
}

const memoryLimit = 128 * 1024 * 1024;
const conferenceSegmentMs = 15_000;
/** The longest wait for the shell or the database, in milliseconds. */
const patience = 15_000;
/** How often the encoder delivers a chunk of sound. */
const sliceMs = 1000;
/** How many chunks may wait for the disk before the disk counts as late. */
const chunksInFlight = 5;

/** The copies that this device keeps of a recording. New sound is added to them every second. */
export class LocalCopies {
  capturedBytes = 0;
  readonly memory: MemoryCopy;
  /** The id of the file in the user's folder. Set in the desktop shell. */
  desktopId?: string;
  /** The chunks that are not in the user's file yet. They are written in order, because players stop at a gap. */
  readonly #unwritten: Blob[] = [];
  #desktopAppend?: Promise<void>;
  #brokenId?: string;
  /** The copy in the browser's storage, which is uploaded during the recording. */
  pieces?: SegmentedRecordingCapture;
  shellFile?: LocalRecordingFile;

  constructor(private readonly plan: LocalCopyPlan) {
    this.memory = new MemoryCopy(plan.isOnPhone ? Infinity : memoryLimit);
  }

  /**
   * Returns how often the encoder should deliver sound, in milliseconds. Returns undefined if no copy needs single
   * chunks.
   */
  get sliceMs(): number | undefined {
    return this.desktopId || this.pieces || this.shellFile ? sliceMs : undefined;
  }

  /**
   * Starts the copy in the browser's storage. `recordedMs` is the length of the sound that earlier pages have recorded.
   */
  start(recordedMs?: number): void {
    void this.pieces?.start(recordedMs);
  }

  /** Whether the disk has all sound, except for the last seconds. */
  get isOnDisk(): boolean {
    if (this.pieces) return this.pieces.primary.unwrittenChunks <= chunksInFlight;
    return this.desktopId !== undefined && this.#unwritten.length <= chunksInFlight;
  }

  add(chunk: Blob): void {
    if (chunk.size === 0) return;
    this.capturedBytes += chunk.size;
    this.shellFile?.append(chunk).catch(() => this.#dropShellFile());
    this.pieces?.appendPrimaryChunk(chunk);
    this.memory.add(chunk);
    if (!this.desktopId) return;
    this.#unwritten.push(chunk);
    this.writeOnDesktop().catch(({ message }: Error) => {
      // The drive may have been removed. Continue as long as the memory holds the whole recording.
      if (!this.memory.isWhole) this.plan.onFull(message || t('errors.chunkSaveFailed'));
    });
  }

  /**
   * Pauses the copy in the browser's storage. `drained` resolves when the live sound from before the pause has been
   * sent.
   */
  pause(drained?: Promise<unknown>): void {
    this.pieces?.pause(drained);
  }

  resume(): void {
    this.pieces?.resume();
  }

  /**
   * Excludes a gap without sound from the recorded time. A negative value adds the time again, because the sound has
   * arrived late.
   */
  leaveOut(ms: number): void {
    this.pieces?.clock.leaveOut(ms);
  }

  /** Ends the copy in the browser's storage. Returns an object that completes its upload. */
  stop(): SegmentedRecordingFinish | undefined {
    return this.pieces?.stop();
  }

  /**
   * Returns how much has been recorded, without the pauses. Returns undefined if there is no copy in the browser's
   * storage.
   */
  mediaTimeMs(): number | undefined {
    return this.pieces?.mediaTimeMs();
  }

  /** Assigns all copies to the moment of the recording. */
  assignMoment(momentId: number): void {
    this.pieces?.setTarget({ momentId }).catch(reportUnexpectedError);
    if (!this.desktopId) return;
    const named = getLocalRecordingStore()?.setManagedMoment(this.desktopId, momentId);
    named?.catch(reportUnexpectedError);
  }

  /** Switches the copy from the clock of live transcription to its own clock, because live transcription has ended. */
  detachFromRealtimeClock(): void {
    this.pieces?.detachFromRealtimeClock();
  }

  /** Returns the whole recording from the disk, or from memory if the disk can't be read. */
  async wholeFile(): Promise<File> {
    if (!this.pieces) return this.fileFromMemory();
    try {
      return await this.pieces.stop().localRecording();
    } catch (failure) {
      if (!this.memory.isWhole) throw failure;
      return this.fileFromMemory();
    }
  }

  /** Returns the whole recording from memory. Throws if the memory has only a part. */
  fileFromMemory(): File {
    const { encoder, startedAt, identity } = this.plan;
    const recorded = this.memory.toBlob(encoder.mimeType);
    return fileWithAudioExtension(recorded, recordingFileName(startedAt, identity));
  }

  #dropShellFile(): void {
    void this.shellFile?.discard();
    this.shellFile = undefined;
  }

  /** Writes all remaining chunks to the user's file. Throws if the disk refuses a chunk or doesn't respond. */
  readonly writeOnDesktop = singleFlight(async (): Promise<void> => {
    while (this.#unwritten.length > 0) {
      // An earlier write may still be running after its timeout. Wait for it, so that no chunk is written twice.
      this.#desktopAppend ??= this.#writeNext();
      const appended = this.#desktopAppend.then(() => true);
      if (await withSoftTimeout(appended, patience)) continue;
      this.plan.onFolder(false);
      throw new UserFacingError(t('errors.chunkSaveFailed'));
    }
    this.plan.onFolder(true);
  });

  async #writeNext(): Promise<void> {
    try {
      const bytes = new Uint8Array(await this.#unwritten[0]!.arrayBuffer());
      const isKept = await getLocalRecordingStore()?.appendActive(this.desktopId!, bytes);
      if (!isKept) throw new UserFacingError(t('errors.localSessionLost'));
      this.#unwritten.shift();
    } finally {
      this.#desktopAppend = undefined;
    }
  }

  /**
   * Stops using the file in the user's folder if the file can't be completed and the memory has the whole recording.
   */
  async leaveBrokenFile(): Promise<void> {
    if (!this.desktopId) return;
    try {
      await this.writeOnDesktop();
    } catch {
      if (!this.memory.isWhole) return;
      this.#brokenId = this.desktopId;
      this.desktopId = undefined;
    }
  }

  /** Deletes the incomplete file in the user's folder after the recording has been stored elsewhere. */
  discardBrokenFile(): void {
    const store = getLocalRecordingStore();
    if (store && this.#brokenId) discardReplaced(store, this.#brokenId);
  }

  /** Completes the file of the mobile shell. Doesn't wait for it long, because there are other copies. */
  async finishShellFile(): Promise<void> {
    const finished = this.shellFile?.finalize();
    if (finished)
      await withTimeout(finished, patience, 'The shell has not completed the file in time').catch(
        () => {},
      );
    this.shellFile = undefined;
  }

  /** Deletes the copies of a recording that never began. */
  discard(): void {
    this.#dropShellFile();
    void this.pieces?.abort();
    if (this.desktopId) void getLocalRecordingStore()?.discardActive(this.desktopId);
  }
}

/**
 * Creates a file in the user's folder. Returns undefined if the folder is missing, for example because its drive was
 * removed.
 */
async function beginDesktopRecording(plan: LocalCopyPlan): Promise<string | undefined> {
  const store = getLocalRecordingStore();
  if (!store) return undefined;
  const { identity, ownerId, momentId } = plan;
  const begun = store.beginActive({
    filename: plan.filename,
    mimeType: plan.encoder.mimeType,
    title: identity.title,
    occurredAt: identity.occurredAt,
    idempotencyKey: plan.idempotencyKey,
    ownerId: ownerId === undefined ? undefined : String(ownerId),
  });
  try {
    const active = await withTimeout(begun, patience, 'The shell has not created a file in time');
    if (!active) throw new Error('The shell has created no file');
    await holdLocalRecording(active.id);
    if (momentId !== undefined) await store.setManagedMoment(active.id, momentId);
    return active.id;
  } catch (failure) {
    // If the shell creates the file after the timeout, the file isn't used, so delete it.
    begun.then((active) => active && store.discardActive(active.id)).catch(() => {});
    reportUnexpectedError(failure);
    return undefined;
  }
}

async function preparePieces(plan: LocalCopyPlan): Promise<SegmentedRecordingCapture> {
  const { ownerId, encoder, filename, startedAt, idempotencyKey, momentId } = plan;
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
      plan.onFull(t('errors.chunkSaveFailed'));
    },
  });
  try {
    return await withTimeout(preparing, patience, 'The database has not answered in time');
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
    copies.desktopId = await beginDesktopRecording(plan);
    if (!copies.desktopId) copies.pieces = await preparePieces(plan);
    return copies;
  } catch (failure) {
    copies.discard();
    throw failure;
  }
}
