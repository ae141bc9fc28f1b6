import { holdLock } from '#base/locks.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { currentTake } from '#features/recorder/currentTake.ts';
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
  #failure?: Error;
  readonly #startedAtMs = Date.now();
  readonly #soundStartMs = currentTake()?.clock.recordedMs;
  #pausedAt?: number;
  #pausedMs = 0;
  /** The next look at what is to be sent has not begun: it will see whatever comes until then. */
  #isSendAhead = false;
  #stoppedAt?: number;
  #captureStop?: Promise<void>;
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
  ) {
    recorder.ondataavailable = ({ data }) => this.#keep(data);
    recorder.onerror = () => void (this.#failure = new Error('Conference video recorder failed'));
    this.#captured = new Promise((resolve) => (recorder.onstop = () => resolve()));
    // Nobody waits for the service: the video would begin later than the lines that lead into it.
    recorder.start(pieceLength);
    this.opened = this.#writing.inTurn(() => this.#open(open));
  }

  static start(owner: ReplayOwner, program: MediaStream): ConferenceReplayArchive {
    const { recorder, mimeType } = chooseReplayRecorder(program);
    return new ConferenceReplayArchive(recorder, async (startedAtMs) => {
      const answer = await replayUploadApi.initiateReplayUpload({
        ...owner,
        idempotencyKey: randomUuid(),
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
    });
  }

  async #open(open: (startedAtMs: number) => Promise<ConferenceReplayManifest>): Promise<void> {
    try {
      const begun = await open(this.#startedAtMs);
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

  /** Resolves once everything that was recorded is on this device. */
  stopCapture = (): Promise<void> => (this.#captureStop ??= this.#endCapture());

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

  async #endCapture(): Promise<void> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    // One that has stopped by itself may still have a last piece to give.
    await this.#captured;
    await this.#writing.inTurn(this.#store);
  }

  async #finish(): Promise<void> {
    this.#stoppedAt = Date.now();
    await this.stopCapture();
    // There is no video, as was told.
    if (!this.#manifest) return;
    await this.#sending.inTurn(async () => {});
    if (this.#failure) throw this.#failure;
    await this.#save({ durationMs: this.durationMs });
    await this.#send(true);
    await completeConferenceReplayUpload(this.#manifest);
  }
}
