import { backoffDelay } from '#base/backoffDelay.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { nameReplay } from './nameReplay.ts';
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

/** The most that is lost when the device dies. */
const pieceLengthMs = 2000;
/** If the next piece takes longer, the device has slept. */
const longestDelayMs = 10_000;

/**
 * Records the programme of a broadcast for those who missed it. Each piece is on this device before it is sent, so that
 * a reload, a crash or a lost network costs nothing: what was left is finished by the next visit.
 */
export class ConferenceReplayArchive {
  readonly #writing = createSerialQueue();
  readonly #sending = createSerialQueue();
  /** Recorded, and not on this device yet. */
  #unstored: Blob[] = [];
  #filmedMs = 0;
  /** Until when `#filmedMs` counts. Undefined while nothing is filmed. */
  #countedAt?: number = Date.now();
  /** The next look at what is to be sent has not begun: it will see whatever comes until then. */
  #isSendAhead = false;
  #stop?: Promise<void>;
  readonly #captured: Promise<void>;
  readonly #locks: (() => void)[] = [];
  #manifest: ConferenceReplayManifest;
  /** Resolves once the service knows of the video. Fails where there will be none. */
  readonly opened: Promise<void>;

  private constructor(
    private readonly recorder: MediaRecorder,
    manifest: ConferenceReplayManifest,
    /** The browser films no more. What it has filmed until then is kept. */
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
    // Nobody waits for the service: the video would begin later than the lines that lead into it.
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
    const { replayUploadId: ownName } = this.#manifest;
    let isKnown = false;
    try {
      await this.#writing.inTurn(async () => {
        this.#locks.push(await holdLock(replayLock(ownName)));
        await this.#save({});
      });
      // The video goes on meanwhile.
      const named = await retry(
        () => nameReplay(this.#manifest),
        (failure, attempt) => (isRefusal(failure) ? undefined : backoffDelay(attempt)),
      );
      isKnown = true;
      await this.#writing.inTurn(async () => {
        this.#locks.push(await holdLock(replayLock(named.replayUploadId)));
        const manifest = { ...this.#manifest, ...named };
        await renameReplay(ownName, manifest);
        this.#manifest = manifest;
      });
    } catch (failure) {
      this.#endFilming();
      // Where only the disk was too full for it, the next visit sends what was filmed until now.
      if (!isKnown) this.#writing.inTurn(() => deleteReplayUploadRecords(ownName)).catch(() => {});
      this.#release();
      throw failure;
    }
  }

  /** How much is recorded, without the pauses and without the time in which the device slept. */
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

  /** Resolves once nothing more is filmed. */
  stopCapture(): Promise<void> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    // One that has stopped by itself may still have a last piece to give.
    return this.#captured;
  }

  /** Resolves once the service has everything. */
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
      // The sound needs what room is left, and what becomes free once the video is sent.
      if (isDiskFull(failure)) {
        this.#endFilming();
        this.onFailure();
      }
      this.#sendSoon();
    });
  }

  /** What is not stored yet is lost. */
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

  /** Without a network each try may take minutes, in which many pieces come: one try for all of them is enough. */
  #sendSoon(): void {
    if (this.#isSendAhead || this.#manifest.isUnnamed) return;
    this.#isSendAhead = true;
    // What does not get through now goes with the next piece, or at the end.
    this.#send(false).catch(() => {});
  }

  async #finish(): Promise<void> {
    await this.stopCapture();
    await this.#writing.inTurn(this.#store);
    const isOpen = await this.opened.then(
      () => true,
      () => false,
    );
    // There is no video, as was told.
    if (!isOpen) return;
    await this.#sending.inTurn(async () => {});
    await this.#save({ durationMs: this.durationMs });
    await this.#send(true);
    await completeConferenceReplayUpload(this.#manifest);
  }
}
