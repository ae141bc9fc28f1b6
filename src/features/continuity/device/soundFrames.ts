import { isDiskFull } from '#base/isDiskFull.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { isLiveOnly } from '../lostRecording.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import type { KeptRecording } from './keptRecording.ts';
import { putPcmFrames, readPcmFrames } from './pcmStore.ts';
import { deletePcmFrames, prunePcmFrames } from './pruneFrames.ts';

/**
 * If the database doesn't respond within this time, a live-only recording continues without it. Until then, new frames
 * wait in the queue, which holds 8 seconds of sound at 16 kHz, but only 2.7 at 48 kHz. What doesn't fit is missing in
 * live transcription.
 */
const storePatienceMs = 5000;

/**
 * At least this many of the newest frames stay in memory, in case the database doesn't respond. They hold more sound
 * than a live-only recording ever sends again.
 */
const framesInMemory = 64;

/** How many frames are read from storage at once. */
export const pageSize = 64;

const framesBetweenPrunes = 128n;

/** The captured frames of a recording, on the disk until the service has them. The newest are also in memory. */
export class SoundFrames {
  /** Whether the disk has the sound as a file, too. Old live audio is then deleted from the disk. */
  isFileOnDisk = (): boolean => false;
  /** Whether the recording continues if the disk has no room for live audio. */
  canRecordOnFullDisk = (): boolean => false;

  /** The newest frames, even if the database could not store them. */
  #newest: NewPcmFrame[] = [];
  /** Set while the database hasn't responded to an earlier request. */
  #isStoreUnresponsive = false;
  /** The position up to which stored frames were last deleted. */
  #prunedCursor?: RecordingAudioCursor;

  constructor(private readonly kept: KeptRecording) {}

  get #isLiveOnly(): boolean {
    return isLiveOnly(this.kept);
  }

  /** Stores the frames. If the database fails, a live-only recording continues with the frames in memory. */
  async put(frames: NewPcmFrame[]): Promise<void> {
    await this.#orWithoutStore(
      () => putPcmFrames(frames),
      () => {},
    );
    this.#newest = [...this.#newest, ...frames];
    if (this.#newest.length >= 2 * framesInMemory) this.#dropOldFrames();
  }

  /**
   * Deletes old frames from memory. If the disk has the sound as a file, a live-only recording doesn't need them there
   * either.
   */
  #dropOldFrames(): void {
    const old = this.#newest.slice(0, -framesInMemory);
    this.#newest = this.#newest.slice(-framesInMemory);
    // If this fails, the frames stay until the recording has ended.
    if (this.#isLiveOnly && this.isFileOnDisk()) deletePcmFrames(old).catch(() => {});
  }

  /** Returns the next frames after this number. The newest come from memory, because reading the database is slow. */
  async after(sequence: bigint): Promise<NewPcmFrame[]> {
    const { id, segment } = this.kept;
    const isLive = this.#isLiveOnly;
    const [first] = this.#newest;
    const fromMemory = () => this.#newest.filter((frame) => BigInt(frame.sequence) > sequence);
    if (first && sequence >= BigInt(first.sequence) - 1n) return fromMemory();
    // A live-only recording skips older frames, and the disk may not have them.
    if (isLive && this.#newest.length >= framesInMemory) return fromMemory();
    const segmentId = isLive ? segment.segmentId : undefined;
    const range = { afterSequence: sequence, limit: pageSize, segmentId };
    return this.#orWithoutStore(() => readPcmFrames(id, range), fromMemory);
  }

  /** Returns the last frame on the disk. In a live-only recording, only a frame of the current segment counts. */
  async last(): Promise<NewPcmFrame | undefined> {
    const { id, segment } = this.kept;
    const segmentId = this.#isLiveOnly ? segment.segmentId : undefined;
    const range = { limit: 1, backwards: true, segmentId };
    const [last] = await this.#orWithoutStore(
      () => readPcmFrames(id, range),
      () => [],
    );
    return last;
  }

  /**
   * Deletes frames that the service has stored, from time to time. Keeps the last frame, because the next page continues
   * after it.
   */
  prune(durable: RecordingAudioCursor): void {
    const pruned = this.#prunedCursor;
    const isRecent =
      pruned?.segmentId === durable.segmentId &&
      durable.sequence - pruned.sequence < framesBetweenPrunes;
    if (isRecent) return;
    this.#prunedCursor = durable;
    // If this fails, the next call deletes these frames, too.
    const covered = { ...durable, sequence: durable.sequence - 1n };
    prunePcmFrames(this.kept.id, covered, this.#isLiveOnly).catch(() => {});
  }

  /**
   * Returns the result of a database request, or `instead` if the database fails during a live-only recording. Throws if
   * the disk is full, and this device has no other copy of the sound.
   */
  async #orWithoutStore<Result>(
    ask: () => Promise<Result>,
    instead: () => Result,
  ): Promise<Result> {
    if (!this.#isLiveOnly) return ask();
    // Don't wait for the database again, because the sound of that time would be lost.
    if (this.#isStoreUnresponsive) return instead();
    const work = ask();
    const answered = work.then((result) => ({ result }));
    const answer = await withSoftTimeout(answered, storePatienceMs).catch((failure: unknown) => {
      if (isDiskFull(failure) && !this.canRecordOnFullDisk()) throw failure;
      reportUnexpectedError(failure);
    });
    if (answer) return answer.result;
    this.#isStoreUnresponsive = true;
    const markResponsive = () => void (this.#isStoreUnresponsive = false);
    work.then(markResponsive, markResponsive);
    return instead();
  }
}
