import { channel } from '#features/realtime/channel/channel.ts';
import { holdLocalRecording } from '#features/upload/jobs/interruptedFiles.ts';
import {
  prepareSegmentedRecordingCapture,
  type SegmentedRecordingCapture,
} from '#features/upload/segmented/capture/segmentedCapture.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#texts/texts.ts';
import { fileWithAudioExtension } from '#features/microphone/audio/fileNames.ts';
import { recordingFileName } from '#features/recorder/recordingFile.ts';
import { running } from '#features/recorder/running.ts';
import { SpokenError } from '#features/microphone/spokenError.ts';
import {
  createNativeLocalRecordingFile,
  type LocalRecordingFile,
} from '#features/microphone/native/localFile.ts';
import { showError } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { RecordingBackup } from './recordingBackup.ts';
import type { PreparedTake } from './take.ts';

export interface LocalCopyPlan {
  filename: string;
  /** Of the copy, which is another one than that of the moment when an earlier recording goes on. */
  idempotencyKey: string;
  /** Where the recording belongs, if that is known already. */
  momentId?: number;
}

const backupLimit = 128 * 1024 * 1024;
const conferenceSegmentMs = 15_000;
/** A shell that does not answer must not hold up a recording. */
const shellPatience = 15_000;

/** Nothing more can be kept here: what there is must not get lost. */
function stopForStorage(take: PreparedTake, error: string): void {
  if (!take.isCurrent()) return;
  useRecorderStore.getState().stopRecording({ reason: 'interrupted', pauseReason: 'storage' });
  showError(error);
}

/** What this device keeps of a recording while it is made, second by second. */
export class LocalCopies {
  capturedBytes = 0;
  readonly backup: RecordingBackup;
  /** In the folder of the desktop shell. */
  desktopId?: string;
  /** What that file still lacks. Nothing may follow a gap: the rest could not be played. */
  readonly #unwritten: Blob[] = [];
  #desktopAppends: Promise<void> = Promise.resolve();
  #desktopAppend?: Promise<void>;
  segmented?: SegmentedRecordingCapture;
  shellFile?: LocalRecordingFile;

  constructor(private readonly take: PreparedTake) {
    // A phone's own recorder hands over the whole file at the end, and nobody else has it.
    this.backup = new RecordingBackup(running.capture.nativeMicrophone ? Infinity : backupLimit);
  }

  /** Whether somebody wants the recording in pieces. */
  get arePiecemeal(): boolean {
    return Boolean(this.desktopId || this.segmented || this.shellFile);
  }

  add(chunk: Blob): void {
    if (chunk.size === 0) return;
    this.capturedBytes += chunk.size;
    this.shellFile?.append(chunk).catch(() => this.#dropShellFile());
    this.segmented?.appendPrimaryChunk(chunk);
    if (!this.desktopId) return this.backup.add(chunk);
    this.#unwritten.push(chunk);
    this.writeOnDesktop().catch(({ message }: Error) =>
      stopForStorage(this.take, message || t('errors.chunkSaveFailed')),
    );
  }

  /** The whole recording, as long as the memory has it. */
  fileFromMemory(): File {
    const { recorder, startedAt, identity } = this.take;
    const recorded = this.backup.toBlob(recorder.mimeType);
    return fileWithAudioExtension(recorded, recordingFileName(startedAt, identity.timeZone));
  }

  #dropShellFile(): void {
    void this.shellFile?.discard();
    this.shellFile = undefined;
  }

  /** Settles when the file has all that was recorded, and fails while the disk refuses some of it. */
  readonly writeOnDesktop = (): Promise<void> => {
    const written = this.#desktopAppends.then(() => this.#writeRest());
    this.#desktopAppends = written.catch(() => {});
    return written;
  };

  async #writeRest(): Promise<void> {
    while (this.#unwritten.length > 0) {
      // One that comes late after all must not be written twice.
      this.#desktopAppend ??= this.#writeNext();
      await withTimeout(this.#desktopAppend, shellPatience, t('errors.chunkSaveFailed'));
    }
  }

  async #writeNext(): Promise<void> {
    try {
      const bytes = new Uint8Array(await this.#unwritten[0]!.arrayBuffer());
      const isKept = await getLocalRecordingStore()?.appendActive(this.desktopId!, bytes);
      if (!isKept) throw new SpokenError(t('errors.localSessionLost'));
      this.#unwritten.shift();
    } finally {
      this.#desktopAppend = undefined;
    }
  }

  /** It is one copy among others, so the recording does not wait for it any longer than it must. */
  async finishShellFile(): Promise<void> {
    const finished = this.shellFile?.finalize();
    if (finished) await withTimeout(finished, shellPatience, 'No file').catch(() => {});
    this.shellFile = undefined;
  }

  /** The recording never began. */
  discard(): void {
    this.#dropShellFile();
    void this.segmented?.abort();
    if (this.desktopId) void getLocalRecordingStore()?.discardActive(this.desktopId);
  }
}

async function beginDesktopRecording(
  { recorder, identity, ownerId }: PreparedTake,
  { filename, idempotencyKey, momentId }: LocalCopyPlan,
): Promise<string> {
  const store = getLocalRecordingStore()!;
  const begun = store.beginActive({
    filename,
    mimeType: recorder.mimeType,
    title: identity.title,
    occurredAt: identity.occurredAt,
    idempotencyKey,
    ownerId: ownerId === undefined ? undefined : String(ownerId),
  });
  const active = await withTimeout(begun, shellPatience, 'The shell has begun no file').catch(
    reportUnexpectedError,
  );
  if (!active) throw new SpokenError(t('errors.createLocalFile'));
  await holdLocalRecording(active.id);
  if (momentId !== undefined) await store.setManagedMoment(active.id, momentId);
  return active.id;
}

async function prepareSegmentedCapture(
  take: PreparedTake,
  { filename, idempotencyKey, momentId }: LocalCopyPlan,
): Promise<SegmentedRecordingCapture> {
  const { ownerId, recorder, startedAt, conferenceTarget, identity } = take;
  const { continuity } = channel;
  try {
    return await prepareSegmentedRecordingCapture({
      ownerId: ownerId!,
      stream: recorder.stream,
      mimeType: recorder.mimeType,
      filename,
      startedAt,
      idempotencyKey,
      target: momentId === undefined ? { fallback: identity } : { momentId },
      recording: continuity && {
        id: continuity.id,
        segment: () => ({
          ...continuity.segment,
          mediaEndMs: continuity.cursor.mediaEndMs + BigInt(channel.audio.path?.waitingMs?.() ?? 0),
        }),
      },
      independentSegmentDurationMs: conferenceTarget && conferenceSegmentMs,
      onPersistenceError(failure) {
        reportUnexpectedError(failure);
        stopForStorage(take, t('errors.chunkSaveFailed'));
      },
    });
  } catch (failure) {
    reportUnexpectedError(failure);
    throw new SpokenError(t('errors.createLocalFile'));
  }
}

/** Makes room for the recording. Nothing is captured before there is. */
export async function openLocalCopies(
  take: PreparedTake,
  plan: LocalCopyPlan,
): Promise<LocalCopies> {
  const copies = new LocalCopies(take);
  if (running.capture.nativeMicrophone) return copies;
  take.stages.enter('local_file');
  copies.shellFile = createNativeLocalRecordingFile(plan.filename, take.recorder.mimeType);
  take.stages.enter('local_storage');
  try {
    if (getLocalRecordingStore()) copies.desktopId = await beginDesktopRecording(take, plan);
    else copies.segmented = await prepareSegmentedCapture(take, plan);
    return copies;
  } catch (failure) {
    copies.discard();
    throw failure;
  }
}
