import { backoffDelay } from '#base/backoffDelay.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { registerReplay } from './registerReplay.ts';
import { completeConferenceReplayUpload, replayLock, stageAndUpload } from './sendReplayParts.ts';
import { chooseReplayRecorder, replayFilename } from './replayRecorder.ts';
import {
  type ConferenceReplayManifest,
  deleteReplayUploadRecords,
  putReplayChunk,
  putReplayManifest,
  renameReplay,
} from './stagedReplays.ts';

export interface ReplayOwner {
  ownerUserId: number;
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
}

/** How often the recorder delivers a piece. If the device fails, about this much video is lost. */
const pieceLengthMs = 2000;
/** If the next piece takes longer than this, the device has slept. */
const longestDelayMs = 10_000;

/**
 * Records the program stream of a broadcast as a video for its replay. Pieces are stored on this device first, so that
 * the next visit can upload the rest after a crash.
 */
export class ConferenceReplayArchive {
  readonly #writing = createSerialQueue();
  readonly #sending = createSerialQueue();
  /** The pieces that are recorded but not stored on this device yet. */
  #unstored: Blob[] = [];
  #filmedMs = 0;
  /** When `#filmedMs` was last updated. Undefined while the recorder is paused or stopped. */
  #countedAt?: number = Date.now();
  /** Set while an upload is waiting in the queue. No second upload is added during this time. */
  #isSendAhead = false;
  #stop?: Promise<void>;
  readonly #captured: Promise<void>;
  readonly #locks: (() => void)[] = [];
  #manifest: ConferenceReplayManifest;
  /** Resolves once the service has created the upload. Rejects if that is impossible. */
  readonly opened: Promise<void>;

  private constructor(
    private readonly recorder: MediaRecorder,
    manifest: ConferenceReplayManifest,
    /** Called when the browser can't record any more. The video up to that point is kept. */
    private readonly onFailure: () => void,
  ) {
    this.#manifest = manifest;
    recorder.ondataavailable = ({ data }) => this.#keep(data);
    recorder.onerror = () => this.onFailure();
    this.#captured = new Promise((resolve) => {
      recorder.onstop = () => {
        this.#count();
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

  async #open(): Promise<void> {
    const { replayUploadId: temporaryId } = this.#manifest;
    let isKnown = false;
    try {
      await this.#writing.inTurn(async () => {
        this.#locks.push(await holdLock(replayLock(temporaryId)));
        await this.#save({});
      });
      // Recording continues while this request is retried.
      const named = await retry(
        () => registerReplay(this.#manifest),
        (failure, attempt) => (isRefusal(failure) ? undefined : backoffDelay(attempt)),
      );
      isKnown = true;
      await this.#writing.inTurn(async () => {
        this.#locks.push(await holdLock(replayLock(named.replayUploadId)));
        const manifest = { ...this.#manifest, ...named };
        await renameReplay(temporaryId, manifest);
        this.#manifest = manifest;
      });
    } catch (failure) {
      this.#endFilming();
      // Delete the video only if the service has not created an upload for it. Otherwise the next visit can finish the
      // upload.
      if (!isKnown)
        this.#writing.inTurn(() => deleteReplayUploadRecords(temporaryId)).catch(() => {});
      this.#release();
      throw failure;
    }
  }

  /** The recorded time, without pauses and without the time in which the device slept. */
  get durationMs(): number {
    const now = Date.now();
    const latestMs = now - (this.#countedAt ?? now);
    return Math.max(1, this.#filmedMs + (latestMs > longestDelayMs ? pieceLengthMs : latestMs));
  }

  #count(now?: number): void {
    this.#filmedMs = this.durationMs;
    this.#countedAt = now;
  }

  pause(): void {
    if (this.recorder.state !== 'recording' || this.#stop) return;
    this.recorder.pause();
    this.#count();
  }

  resume(): void {
    if (this.recorder.state !== 'paused' || this.#stop) return;
    this.recorder.resume();
    this.#countedAt = Date.now();
  }

  /** Stops the recorder, and resolves once it has delivered its last piece. */
  stopCapture(): Promise<void> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    // A recorder that has stopped by itself may still deliver its last piece.
    return this.#captured;
  }

  /** Ends the video, and resolves once the service has all of it. */
  stop = (): Promise<void> => (this.#stop ??= this.#finish().finally(() => this.#release()));

  #release(): void {
    for (const release of this.#locks) release();
  }

  async #save(changes: Partial<ConferenceReplayManifest>): Promise<void> {
    this.#manifest = { ...this.#manifest, ...changes };
    await putReplayManifest(this.#manifest);
  }

  #keep(piece: Blob): void {
    if (this.#countedAt !== undefined) this.#count(Date.now());
    if (piece.size === 0) return;
    this.#unstored.push(piece);
    this.#writing.inTurn(this.#store).catch((failure: unknown) => {
      // The disk is full. Stop recording the video, so that the sound recording gets the remaining space.
      if (isDiskFull(failure)) {
        this.#endFilming();
        this.onFailure();
      }
      this.#sendSoon();
    });
  }

  /** Stops the recorder, and drops the pieces that are not stored yet. */
  #endFilming(): void {
    this.recorder.ondataavailable = null;
    this.#unstored = [];
    if (this.recorder.state !== 'inactive') this.recorder.stop();
  }

  #store = async (): Promise<void> => {
    const pieces = [...this.#unstored];
    if (pieces.length === 0) return;
    const { replayUploadId, nextChunkSequence: sequence } = this.#manifest;
    await putReplayChunk(replayUploadId, sequence, new Blob(pieces));
    this.#unstored.splice(0, pieces.length);
    await this.#save({ nextChunkSequence: sequence + 1, durationMs: this.durationMs });
    this.#sendSoon();
  };

  #send = (isLast: boolean): Promise<void> =>
    this.#sending.inTurn(() => {
      this.#isSendAhead = false;
      return stageAndUpload(this.#manifest, (changes) => this.#save(changes), isLast);
    });

  /**
   * Adds an upload to the queue, unless one is already waiting there. Without a network, uploads take minutes to fail
   * and would pile up.
   */
  #sendSoon(): void {
    if (this.#isSendAhead || this.#manifest.isUnnamed) return;
    this.#isSendAhead = true;
    // If this upload fails, its pieces are sent with the next piece or at the end.
    this.#send(false).catch(() => {});
  }

  async #finish(): Promise<void> {
    await this.stopCapture();
    await this.#writing.inTurn(this.#store);
    const isOpen = await this.opened.then(
      () => true,
      () => false,
    );
    // The upload could not be created, and this has already been reported.
    if (!isOpen) return;
    await this.#sending.inTurn(async () => {});
    await this.#save({ durationMs: this.durationMs });
    await this.#send(true);
    await completeConferenceReplayUpload(this.#manifest);
  }
}
