import { backoffDelay } from '#base/backoffDelay.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { registerReplay } from './registerReplay.ts';
import { chooseReplayRecorder, replayFilename } from './replayRecorder.ts';
import {
  completeConferenceReplayUpload,
  replayLock,
  uploadAllParts,
  uploadFullParts,
} from './sendReplayParts.ts';
import {
  type ConferenceReplayManifest,
  deleteReplayUploadRecords,
  putReplayChunk,
  putReplayManifest,
  renameReplay,
} from './stagedReplays.ts';
import { pieceLengthMs, VideoLength } from './videoLength.ts';

export interface ReplayOwner {
  ownerUserId: number;
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
}

/**
 * Records the program stream of a broadcast as a video for its replay. Pieces are stored on this device first, so that
 * the next visit can upload the rest after a crash.
 */
export class ConferenceReplayArchive {
  readonly #length = new VideoLength();
  /** Resolves once the recorder has delivered its last piece. */
  readonly #recorded: Promise<void>;
  /** The pieces that are recorded but not stored on this device yet. */
  #unstored: Blob[] = [];
  readonly #storing = createSerialQueue();
  readonly #uploading = createSerialQueue();
  #manifest: ConferenceReplayManifest;
  /** Releases the locks that keep other windows from uploading this video. */
  readonly #unlock: (() => void)[] = [];
  #stopped?: Promise<void>;
  /** Resolves once the service has created the upload. Rejects if that is impossible. */
  readonly opened: Promise<void>;

  private constructor(
    private readonly recorder: MediaRecorder,
    manifest: ConferenceReplayManifest,
    /** Called when the browser can't record any more. The video up to that point is kept. */
    private readonly onFailure: () => void,
  ) {
    this.#manifest = manifest;
    recorder.ondataavailable = ({ data }) => void this.#addPiece(data);
    recorder.onerror = () => this.onFailure();
    this.#recorded = new Promise((resolve) => {
      recorder.onstop = () => {
        this.#length.pause();
        resolve();
      };
    });
    // Start recording without waiting for the service, so that the video contains the beginning of the broadcast.
    recorder.start(pieceLengthMs);
    this.opened = this.#open();
  }

  static start(
    owner: ReplayOwner,
    program: MediaStream,
    onFailure = () => {},
  ): ConferenceReplayArchive {
    const { recorder, mimeType } = chooseReplayRecorder(program);
    const startedAtMs = Date.now();
    const manifest = {
      ...owner,
      replayUploadId: randomUuid(),
      isUnnamed: true,
      filename: replayFilename(owner.broadcastId, startedAtMs, mimeType),
      mimeType,
      startedAtMs,
      soundStartMs: currentTake()?.clock.recordedMs,
      durationMs: 1,
      recommendedPartSize: 0,
      nextChunkSequence: 1,
      nextPartNumber: 1,
    };
    return new ConferenceReplayArchive(recorder, manifest, onFailure);
  }

  /** Creates the upload at the service, and stores the video under the id of that upload. */
  async #open(): Promise<void> {
    const { replayUploadId: temporaryId } = this.#manifest;
    let hasUpload = false;
    try {
      await this.#storing.inTurn(async () => {
        await this.#lock(temporaryId);
        await this.#save({});
      });
      // Recording continues while this request is retried.
      const upload = await retry(
        () => registerReplay(this.#manifest),
        (failure, attempt) => (isRefusal(failure) ? undefined : backoffDelay(attempt)),
      );
      hasUpload = true;
      await this.#storing.inTurn(async () => {
        await this.#lock(upload.replayUploadId);
        const manifest = { ...this.#manifest, ...upload };
        await renameReplay(temporaryId, manifest);
        this.#manifest = manifest;
      });
    } catch (failure) {
      this.#cancelRecording();
      // If the service has created the upload, the next visit can finish it.
      if (!hasUpload)
        this.#storing.inTurn(() => deleteReplayUploadRecords(temporaryId)).catch(() => {});
      this.#release();
      throw failure;
    }
  }

  async #lock(replayUploadId: string): Promise<void> {
    this.#unlock.push(await holdLock(replayLock(replayUploadId)));
  }

  #release(): void {
    for (const unlock of this.#unlock) unlock();
  }

  async #save(changes: Partial<ConferenceReplayManifest>): Promise<void> {
    this.#manifest = { ...this.#manifest, ...changes };
    await putReplayManifest(this.#manifest);
  }

  /** The recorded time, without pauses and without the time in which the device slept. */
  get durationMs(): number {
    return this.#length.ms;
  }

  pause(): void {
    if (this.recorder.state !== 'recording' || this.#stopped) return;
    this.recorder.pause();
    this.#length.pause();
  }

  resume(): void {
    if (this.recorder.state !== 'paused' || this.#stopped) return;
    this.recorder.resume();
    this.#length.resume();
  }

  async #addPiece(piece: Blob): Promise<void> {
    this.#length.addPiece();
    if (piece.size === 0) return;
    this.#unstored.push(piece);
    await this.#storing.inTurn(this.#storePieces).catch((failure: unknown) => {
      if (!isDiskFull(failure)) return;
      // Stop recording the video, so that the sound recording gets the remaining space.
      this.#cancelRecording();
      this.onFailure();
    });
    // Without a network, uploads take minutes to fail and would pile up. The next piece starts the next upload.
    if (this.#manifest.isUnnamed || this.#uploading.isBusy()) return;
    await this.#upload(uploadFullParts).catch(() => {});
  }

  #storePieces = async (): Promise<void> => {
    const pieces = [...this.#unstored];
    if (pieces.length === 0) return;
    const { replayUploadId, nextChunkSequence: sequence } = this.#manifest;
    await putReplayChunk(replayUploadId, sequence, new Blob(pieces));
    this.#unstored.splice(0, pieces.length);
    await this.#save({ nextChunkSequence: sequence + 1, durationMs: this.durationMs });
  };

  #upload = (uploadParts: typeof uploadFullParts): Promise<void> =>
    this.#uploading.inTurn(() => uploadParts(this.#manifest, (changes) => this.#save(changes)));

  /** Stops the recorder, and drops the pieces that are not stored yet. */
  #cancelRecording(): void {
    this.recorder.ondataavailable = null;
    this.#unstored = [];
    if (this.recorder.state !== 'inactive') this.recorder.stop();
  }

  /** Stops the recorder, and resolves once it has delivered its last piece. */
  stopCapture(): Promise<void> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    // A recorder that has stopped by itself may still deliver its last piece.
    return this.#recorded;
  }

  /** Ends the video, and resolves once the service has all of it. */
  stop = (): Promise<void> => (this.#stopped ??= this.#finish().finally(() => this.#release()));

  async #finish(): Promise<void> {
    await this.stopCapture();
    await this.#storing.inTurn(this.#storePieces);
    const hasUpload = await this.opened.then(
      () => true,
      () => false,
    );
    // The upload could not be created, and this has already been reported.
    if (!hasUpload) return;
    await this.#save({ durationMs: this.durationMs });
    await this.#upload(uploadAllParts);
    await completeConferenceReplayUpload(this.#manifest);
  }
}
