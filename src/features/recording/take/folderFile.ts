import { singleFlight } from '#base/singleFlight.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { holdLocalRecording } from '#features/upload/desktop/interruptedFiles.ts';
import type { LocalRecordingStore } from '#hosts/desktop/adapters.ts';
import type { LocalRecordingInput } from '#hosts/desktop/localRecording.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** The longest wait for the shell. */
const patienceMs = 15_000;

/** The file of a recording in the user's folder. Only the desktop shell has such a folder. */
export class FolderFile {
  /** The chunks that are not in the file yet. They are written in order, because players stop at a gap. */
  readonly #unwritten: Blob[] = [];
  /** The write that is running. It may last longer than `write`. */
  #appending?: Promise<void>;

  /** `onAllWritten` is called whenever all sound is in the file. */
  constructor(
    readonly store: LocalRecordingStore,
    readonly id: string,
    private readonly onAllWritten: () => void,
  ) {}

  get unwrittenChunks(): number {
    return this.#unwritten.length;
  }

  assignMoment(momentId: number): void {
    this.store.setManagedMoment(this.id, momentId).catch(reportUnexpectedError);
  }

  /** Deletes the file of a recording that never began. */
  discard(): void {
    void this.store.discardActive(this.id);
  }

  /** Adds a chunk to the file, after all earlier ones. Throws like `write`. */
  add(chunk: Blob): Promise<void> {
    this.#unwritten.push(chunk);
    return this.write();
  }

  /** Writes all remaining chunks. Throws if the disk refuses a chunk or doesn't respond. */
  readonly write = singleFlight(async (): Promise<void> => {
    while (this.#unwritten.length > 0) {
      // An earlier write may still be running after its timeout. Wait for it, so that no chunk is written twice.
      this.#appending ??= this.#appendNext();
      const appended = this.#appending.then(() => true);
      if (await withSoftTimeout(appended, patienceMs)) continue;
      throw new UserFacingError(t('errors.chunkSaveFailed'));
    }
    this.onAllWritten();
  });

  async #appendNext(): Promise<void> {
    try {
      const bytes = new Uint8Array(await this.#unwritten[0]!.arrayBuffer());
      if (!(await this.store.appendActive(this.id, bytes)))
        throw new UserFacingError(t('errors.localSessionLost'));
      this.#unwritten.shift();
    } finally {
      this.#appending = undefined;
    }
  }
}

/**
 * Creates a file in the user's folder. Returns undefined if the folder is missing, for example because its drive was
 * removed.
 */
export async function createFolderFile(
  input: LocalRecordingInput & { idempotencyKey: string },
  momentId: number | undefined,
  onAllWritten: () => void,
): Promise<FolderFile | undefined> {
  const store = getLocalRecordingStore();
  if (!store) return undefined;
  const begun = holdLocalRecording(input.idempotencyKey).then(() => store.beginActive(input));
  try {
    const active = await withTimeout(begun, patienceMs, 'The shell has not created a file in time');
    if (!active) throw new Error('The shell has created no file');
    if (momentId !== undefined) await store.setManagedMoment(active.id, momentId);
    return new FolderFile(store, active.id, onAllWritten);
  } catch (failure) {
    // If the shell creates the file after the timeout, the file isn't used, so delete it.
    begun.then((active) => active && store.discardActive(active.id)).catch(() => {});
    reportUnexpectedError(failure);
    return undefined;
  }
}
