import { backoffDelay } from '#base/backoffDelay.ts';
import { holdLock } from '#base/locks.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { currentTake } from '#features/recorder/currentTake.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { replayUploadApi } from './api.ts';
import { completeConferenceReplayUpload, replayLock, stageAndUpload } from './sendReplayParts.ts';
import { chooseReplayRecorder, replayFilename } from './replayRecorder.ts';
import {
  type ConferenceReplayManifest,
  deleteReplayUploadRecords,
  putReplayChunk,
  putReplayManifest,
} from './stagedReplays.ts';

export interface ReplayOwner {
  ownerUserId: number;
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
}

const usualPartSize = 8 * 1024 * 1024;
/** In milliseconds, the most that is lost when the device dies. */
const pieceLength = 2000;

/**
 * Records the programme of a broadcast for those who missed it. Each piece is on this device before it is sent, so that
 * a reload, a crash or a lost network costs nothing: what was left is finished by the next visit.
 */
export class ConferenceReplayArchive {
  readonly #writing = createSerialQueue();
  readonly #sending = createSerialQueue();
  /** Recorded, and not on this device yet. */
  #unstored: Blob[] = [];
  readonly #startedAtMs = Date.now();
  readonly #soundStartMs = currentTake()?.clock.recordedMs;
  #pausedAt?: number;
  #pausedMs = 0;
  /** The next look at what is to be sent has not begun: it will see whatever comes until then. */
  #isSendAhead = false;
  #stoppedAt?: number;
  #stop?: Promise<void>;
  readonly #captured: Promise<void>;
  /** Absent until the service has answered. */
  #manifest?: ConferenceReplayManifest;
  #release = () => {};
  /** Fails where there will be no video. */
  readonly opened: Promise<void>;

  private constructor(
    private readonly recorder: MediaRecorder,
    open: (startedAtMs: number) => Promise<ConferenceReplayManifest>,
    /** The browser films no more. What it has filmed until then is kept. */
    private readonly onFailure: () => void,
  ) {
    recorder.ondataavailable = ({ data }) => this.#keep(data);
    recorder.onerror = () => this.onFailure();
    this.#captured = new Promise((resolve) => {
      recorder.onstop = () => {
        this.#stoppedAt ??= Date.now();
        resolve();
      };
    });
    // Nobody waits for the service: the video would begin later than the lines that lead into it.
    recorder.start(pieceLength);
    this.opened = this.#writing.inTurn(() => this.#open(open));
  }

  static start(
    owner: ReplayOwner,
    program: MediaStream,
    onFailure = () => {},
  ): ConferenceReplayArchive {
    const { recorder, mimeType } = chooseReplayRecorder(program);
    // An answer may be lost on its way.
    const idempotencyKey = randomUuid();
    const open = async (startedAtMs: number) => {
      const answer = await replayUploadApi.initiateReplayUpload({
        ...owner,
        idempotencyKey,
        filename: replayFilename(owner.broadcastId, startedAtMs, mimeType),
        mimeType,
        startedAtMs,
      });
      if (!answer.replayUpload) throw new Error('Video replay upload was not created');
      const { replayUploadId, filename } = answer.replayUpload;
      return {
        ...owner,
        replayUploadId,
        filename,
        mimeType,
        startedAtMs,
        durationMs: 1,
        recommendedPartSize: answer.recommendedPartSizeBytes || usualPartSize,
        nextChunkSequence: 1,
        nextPartNumber: 1,
      };
    };
    return new ConferenceReplayArchive(recorder, open, onFailure);
  }

  async #open(open: (startedAtMs: number) => Promise<ConferenceReplayManifest>): Promise<void> {
    try {
      // The video goes on meanwhile.
      const begun = await retry(
        () => open(this.#startedAtMs),
        (failure, attempt) => (isRefusal(failure) ? undefined : backoffDelay(attempt)),
      );
      const manifest = { ...begun, soundStartMs: this.#soundStartMs };
      const { replayUploadId } = manifest;
      this.#release = await holdLock(replayLock(replayUploadId));
      try {
        await putReplayManifest(manifest);
      } catch (failure) {
        this.#release();
        // Else the audience would be told for days that a video is on its way.
        replayUploadApi.abortReplayUpload(replayUploadId).catch(() => {});
        deleteReplayUploadRecords(replayUploadId).catch(() => {});
        throw failure;
      }
      this.#manifest = manifest;
    } catch (failure) {
      this.recorder.ondataavailable = null;
      this.#unstored = [];
      if (this.recorder.state !== 'inactive') this.recorder.stop();
      throw failure;
    }
  }

  /** How much is recorded, without the pauses. */
  get durationMs(): number {
    const end = this.#pausedAt ?? this.#stoppedAt ?? Date.now();
    return Math.max(1, end - this.#startedAtMs - this.#pausedMs);
  }

  pause(): void {
    if (this.recorder.state !== 'recording' || this.#stop) return;
    this.recorder.pause();
    this.#pausedAt = Date.now();
  }

  resume(): void {
    if (this.recorder.state !== 'paused' || this.#stop) return;
    this.recorder.resume();
    this.#pausedMs += Date.now() - this.#pausedAt!;
    this.#pausedAt = undefined;
  }

  /** Resolves once nothing more is filmed. */
  stopCapture(): Promise<void> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    // One that has stopped by itself may still have a last piece to give.
    return this.#captured;
  }

  /** Resolves once the service has everything. */
  stop = (): Promise<void> => (this.#stop ??= this.#finish().finally(() => this.#release()));

  async #save(changes: Partial<ConferenceReplayManifest>): Promise<void> {
    this.#manifest = { ...this.#manifest!, ...changes };
    await putReplayManifest(this.#manifest);
  }

  #keep(piece: Blob): void {
    if (piece.size === 0) return;
    this.#unstored.push(piece);
    // On a full disk it waits for the next piece: what is sent meanwhile makes room.
    this.#writing.inTurn(this.#store).catch(() => this.#sendSoon());
  }

  #store = async (): Promise<void> => {
    const pieces = [...this.#unstored];
    if (pieces.length === 0 || !this.#manifest) return;
    const { replayUploadId, nextChunkSequence: sequence } = this.#manifest;
    await putReplayChunk(replayUploadId, sequence, new Blob(pieces));
    this.#unstored.splice(0, pieces.length);
    await this.#save({ nextChunkSequence: sequence + 1, durationMs: this.durationMs });
    this.#sendSoon();
  };

  #send = (isLast: boolean): Promise<void> =>
    this.#sending.inTurn(() => {
      this.#isSendAhead = false;
      return stageAndUpload(this.#manifest!, (changes) => this.#save(changes), isLast);
    });

  /** Without a network each try may take minutes, in which many pieces come: one try for all of them is enough. */
  #sendSoon(): void {
    if (this.#isSendAhead) return;
    this.#isSendAhead = true;
    // What does not get through now goes with the next piece, or at the end.
    this.#send(false).catch(() => {});
  }

  async #finish(): Promise<void> {
    await this.stopCapture();
    await this.#writing.inTurn(this.#store);
    // There is no video, as was told.
    if (!this.#manifest) return;
    await this.#sending.inTurn(async () => {});
    await this.#save({ durationMs: this.durationMs });
    await this.#send(true);
    await completeConferenceReplayUpload(this.#manifest);
  }
}
