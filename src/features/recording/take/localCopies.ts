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

/** What the copies of a recording are made of. */
export interface LocalCopyPlan {
  ownerId?: number;
  identity: RecordingIdentity;
  startedAt: Date;
  encoder: Pick<CaptureRecorder, 'mimeType' | 'stream'>;
  filename: string;
  /** Of the copy, which is another one than that of the moment when an earlier recording goes on. */
  idempotencyKey: string;
  /** Where the recording belongs, if that is known already. */
  momentId?: number;
  isOfConference: boolean;
  /** The phone's own recorder hands over the whole file at the end, and nobody else has it. */
  isOnPhone: boolean;
  onStage(stage: string): void;
  /** Told whenever the user's folder has taken all there is, or has not answered for a while. */
  onFolder(hasAnswered: boolean): void;
  /** Nothing more can be kept here: what there is must not get lost. */
  onFull(error: string): void;
}

const memoryLimit = 128 * 1024 * 1024;
const conferenceSegmentMs = 15_000;
/** A shell that does not answer must not hold up a recording, nor a page that hangs with the database in its hands. */
const patience = 15_000;
/** How much of the recording its recorder hands over at a time. */
const sliceMs = 1000;

/** What this device keeps of a recording while it is made, second by second, wherever that is. */
export class LocalCopies {
  capturedBytes = 0;
  readonly memory: MemoryCopy;
  /** In the folder of the desktop shell. */
  desktopId?: string;
  /** What that file still lacks. Nothing may follow a gap: the rest could not be played. */
  readonly #unwritten: Blob[] = [];
  #desktopAppend?: Promise<void>;
  #brokenId?: string;
  /** In the storage of the browser, from where they are sent meanwhile. */
  pieces?: SegmentedRecordingCapture;
  shellFile?: LocalRecordingFile;

  constructor(private readonly plan: LocalCopyPlan) {
    this.memory = new MemoryCopy(plan.isOnPhone ? Infinity : memoryLimit);
  }

  /** In milliseconds. Absent where nobody wants the recording in pieces. */
  get sliceMs(): number | undefined {
    return this.desktopId || this.pieces || this.shellFile ? sliceMs : undefined;
  }

  /** `recordedMs`: what earlier pages have recorded, where the managed audio says less. */
  start(recordedMs?: number): void {
    void this.pieces?.start(recordedMs);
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
      // The drive may have been pulled out. What the memory has is saved without it.
      if (!this.memory.isWhole) this.plan.onFull(message || t('errors.chunkSaveFailed'));
    });
  }

  /** `drained` settles when the live audio up to the pause has left. */
  pause(drained?: Promise<unknown>): void {
    this.pieces?.pause(drained);
  }

  resume(): void {
    this.pieces?.resume();
  }

  /** For so long nothing was heard, though nobody has paused. Below 0: it was heard after all. */
  leaveOut(ms: number): void {
    this.pieces?.clock.leaveOut(ms);
  }

  /** Nothing more is recorded. Returns the pieces, with what is left to do for them. */
  stop(): SegmentedRecordingFinish | undefined {
    return this.pieces?.stop();
  }

  /** How much has been recorded, without the pauses, where the pieces count that. */
  mediaTimeMs(): number | undefined {
    return this.pieces?.mediaTimeMs();
  }

  /** Every copy learns its moment. */
  belongsTo(momentId: number): void {
    this.pieces?.setTarget({ momentId }).catch(reportUnexpectedError);
    if (!this.desktopId) return;
    const named = getLocalRecordingStore()?.setManagedMoment(this.desktopId, momentId);
    named?.catch(reportUnexpectedError);
  }

  /** Live transcription has ended: from now on the recording counts by itself. */
  countAlone(): void {
    this.pieces?.detachFromRealtimeClock();
  }

  /** The whole recording, from the disk or else from memory. */
  async wholeFile(): Promise<File> {
    if (!this.pieces) return this.fileFromMemory();
    try {
      return await this.pieces.stop().localRecording();
    } catch (failure) {
      if (!this.memory.isWhole) throw failure;
      return this.fileFromMemory();
    }
  }

  /** The whole recording, as long as the memory has it. */
  fileFromMemory(): File {
    const { encoder, startedAt, identity } = this.plan;
    const recorded = this.memory.toBlob(encoder.mimeType);
    return fileWithAudioExtension(recorded, recordingFileName(startedAt, identity));
  }

  #dropShellFile(): void {
    void this.shellFile?.discard();
    this.shellFile = undefined;
  }

  /** Settles when the file has all that was recorded, and fails while the disk refuses some of it. */
  readonly writeOnDesktop = singleFlight(async (): Promise<void> => {
    while (this.#unwritten.length > 0) {
      // One that comes late after all must not be written twice.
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

  /** At the end of the recording. A file that cannot be finished is left, where the memory has all that it lacks. */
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

  /** The recording is safe without it. */
  discardBrokenFile(): void {
    const store = getLocalRecordingStore();
    if (store && this.#brokenId) discardReplaced(store, this.#brokenId);
  }

  /** It is one copy among others, so the recording does not wait for it any longer than it must. */
  async finishShellFile(): Promise<void> {
    const finished = this.shellFile?.finalize();
    if (finished) await withTimeout(finished, patience, 'No file').catch(() => {});
    this.shellFile = undefined;
  }

  /** The recording never began. */
  discard(): void {
    this.#dropShellFile();
    void this.pieces?.abort();
    if (this.desktopId) void getLocalRecordingStore()?.discardActive(this.desktopId);
  }
}

/** Begins a file in the user's folder, unless that isn't there: its drive may have been taken away. */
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
    const active = await withTimeout(begun, patience, 'The shell does not answer');
    if (!active) throw new Error('The shell has begun no file');
    await holdLocalRecording(active.id);
    if (momentId !== undefined) await store.setManagedMoment(active.id, momentId);
    return active.id;
  } catch (failure) {
    // One that comes late after all is for nobody.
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
    return await withTimeout(preparing, patience, 'The database does not answer');
  } catch (failure) {
    // One that comes late after all is for nobody.
    preparing.then((pieces) => pieces.abort()).catch(() => {});
    reportUnexpectedError(failure);
    throw new UserFacingError(t('errors.createLocalFile'));
  }
}

/** Makes room for the recording. Nothing is captured before there is. */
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
