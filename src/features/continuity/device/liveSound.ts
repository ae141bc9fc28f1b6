import { isDiskFull } from '#base/isDiskFull.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import type {
  RecordingAudioCursor,
  RecordingAudioSegment,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { isLiveOnly } from '../lostRecording.ts';
import { pcmBytesPerSecond } from '../pcm.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import { inputOf } from './frameInput.ts';
import type { KeptRecording } from './keptRecording.ts';
import { startOf } from './newRecording.ts';
import { putPcmFrames, readPcmFrames } from './pcmStore.ts';
import { RecordingPersistenceQueue } from './persistenceQueue.ts';
import { deletePcmFrames, prunePcmFrames } from './pruneFrames.ts';

/** Returns how many seconds of sound are collected for one write. Each write wakes up the whole browser. */
function secondsPerWrite(): number {
  // An iPhone delivers more frames only when the previous ones are stored, so store each frame at once.
  if (currentTake()?.sound?.phone) return 0;
  // In a hidden page, the frames wait for the encoder's next chunk, which comes every second, and are written at the
  // same time. In a visible page, the user would have to wait longer for the live transcript.
  return document.hidden ? 1.5 : 0.6;
}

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

/** The position of the capture in its segment, and how much of the segment is stored. */
interface CapturePlace {
  segment: RecordingAudioSegment;
  cursor: RecordingAudioCursor;
  sampleCount: number;
  stored: { cursor: RecordingAudioCursor; sampleCount: number };
}

interface CapturedFrame {
  cursor: RecordingAudioCursor;
  frame: NewPcmFrame & { sampleCount: number };
}

/** The recording to which the sound belongs. */
interface SoundOwner {
  readonly kept: KeptRecording;
  readonly signal: AbortSignal;
  assertActive(): void;
  save(): void;
}

/** Returns the number of samples in the segment up to a position. */
const samplesUntil = (
  { mediaStartMs, sampleRate }: RecordingAudioSegment,
  { mediaEndMs }: RecordingAudioCursor,
): number => Math.round((Number(mediaEndMs - mediaStartMs) * sampleRate) / 1000);

/** The live sound of a recording: its position, and the frames that are stored until the service has them. */
export class LiveSound {
  /**
   * The position of the last captured frame, which may not be stored yet. `sampleCount` is the number of samples in the
   * segment up to the end of that frame.
   */
  cursor: RecordingAudioCursor;
  sampleCount: number;

  /** Whether the disk has the sound as a file, too. Old live audio is then deleted from the disk. */
  isFileOnDisk = (): boolean => false;
  /** Whether the recording continues if the disk has no room for live audio. */
  canRecordOnFullDisk = (): boolean => false;
  /** Called when frames of the current segment have been stored. */
  onAudioPersisted?: () => void;

  readonly #queue: RecordingPersistenceQueue<CapturedFrame>;
  /** The newest captured frames, even if the database could not store them. */
  #newestFrames: NewPcmFrame[] = [];
  /** Set while the database hasn't responded to an earlier request. */
  #isStoreUnresponsive = false;
  /** The position before the last skip to the current sound, in case the service refuses the skip. */
  #placeBeforeSkip?: CapturePlace;
  /** The position up to which stored frames were last deleted. */
  #prunedCursor?: RecordingAudioCursor;

  constructor(private readonly owner: SoundOwner) {
    this.cursor = owner.kept.cursor;
    this.sampleCount = owner.kept.sampleCount;
    this.#queue = new RecordingPersistenceQueue(
      (frames) => this.#store(frames),
      undefined,
      () => secondsPerWrite() * pcmBytesPerSecond(owner.kept.segment.sampleRate),
    );
  }

  get #isLiveOnly(): boolean {
    return isLiveOnly(this.owner.kept);
  }

  /** Throws if there is no room for this many more bytes, because storing takes too long. */
  assertCapacity(bytes: number): void {
    this.#queue.assertCapacity(bytes);
  }

  /** Moves the position behind a new frame. Resolves when the frame is stored. */
  append({ cursor, frame }: CapturedFrame): Promise<void> {
    this.cursor = cursor;
    this.sampleCount = frame.sampleCount;
    return this.#queue.append({ cursor, frame }, frame.audio.byteLength);
  }

  /** Whether all captured frames are stored. */
  get isStored(): boolean {
    return this.#queue.isEmpty;
  }

  /** Resolves when all captured frames are stored. */
  flush(): Promise<void> {
    return this.#queue.flush();
  }

  async #store(frames: CapturedFrame[]): Promise<void> {
    const stored = frames.map(({ frame }) => frame);
    await this.#orWithoutStore(
      () => putPcmFrames(stored),
      () => {},
    );
    this.#newestFrames = [...this.#newestFrames, ...stored];
    if (this.#newestFrames.length >= 2 * framesInMemory) this.#dropOldFrames();
    const { kept, signal } = this.owner;
    const { cursor, frame } = frames.at(-1)!;
    // Don't change the stored position for a frame of an earlier segment, or if this page has lost the recording.
    if (signal.aborted || cursor.segmentId !== kept.segment.segmentId) return;
    Object.assign(kept, { cursor, sampleCount: frame.sampleCount });
    this.onAudioPersisted?.();
  }

  /**
   * Deletes old frames from memory. If the disk has the sound as a file, a live-only recording doesn't need them there
   * either.
   */
  #dropOldFrames(): void {
    const old = this.#newestFrames.slice(0, -framesInMemory);
    this.#newestFrames = this.#newestFrames.slice(-framesInMemory);
    // If this fails, the frames stay until the recording has ended.
    if (this.#isLiveOnly && this.isFileOnDisk()) deletePcmFrames(old).catch(() => {});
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

  /**
   * Returns the next stored frames after this number. Recent frames come from memory, because reading the database is
   * slow.
   */
  async framesAfter(after: bigint): Promise<NewPcmFrame[]> {
    const { id, segment } = this.owner.kept;
    const isLive = this.#isLiveOnly;
    const [first] = this.#newestFrames;
    const fromMemory = () => this.#newestFrames.filter(({ sequence }) => BigInt(sequence) > after);
    if (first && after >= BigInt(first.sequence) - 1n) return fromMemory();
    // A live-only recording skips older frames, and the disk may not have them.
    if (isLive && this.#newestFrames.length >= framesInMemory) return fromMemory();
    const segmentId = isLive ? segment.segmentId : undefined;
    const range = { afterSequence: after, limit: pageSize, segmentId };
    return this.#orWithoutStore(() => readPcmFrames(id, range), fromMemory);
  }

  /** Moves the position behind the last stored frame, because the position in the record may be older. */
  async restorePosition(): Promise<void> {
    const { owner } = this;
    const { kept } = owner;
    if (!this.#isLiveOnly) await this.flush();
    const segmentId = this.#isLiveOnly ? kept.segment.segmentId : undefined;
    const range = { limit: 1, backwards: true, segmentId };
    const [last] = await this.#orWithoutStore(
      () => readPcmFrames(kept.id, range),
      () => [],
    );
    owner.assertActive();
    if (!last) return;
    const sequence = BigInt(last.sequence);
    if (sequence > kept.transportSequence) kept.transportSequence = sequence;
    const { segment } = kept;
    const { cursor } = inputOf(last);
    if (cursor?.segmentId === segment.segmentId && cursor.sequence > this.cursor.sequence) {
      const sampleCount = last.sampleCount ?? samplesUntil(segment, cursor);
      this.#place = { segment, cursor, sampleCount, stored: { cursor, sampleCount } };
    }
    owner.save();
  }

  get #place(): CapturePlace {
    const { cursor, sampleCount } = this;
    const { segment, ...kept } = this.owner.kept;
    const stored = { cursor: kept.cursor, sampleCount: kept.sampleCount };
    return { segment, cursor, sampleCount, stored };
  }

  set #place({ segment, cursor, sampleCount, stored }: CapturePlace) {
    Object.assign(this.owner.kept, { segment, ...stored });
    Object.assign(this, { cursor, sampleCount });
  }

  /** Continues the capture in this segment, after the last frame that the service has of it. */
  enterSegment(segment: RecordingAudioSegment, lastFrame = startOf(segment)): void {
    const position = { cursor: lastFrame, sampleCount: samplesUntil(segment, lastFrame) };
    this.#place = { segment, ...position, stored: position };
  }

  /** Continues with the current sound in this segment, until `undoSkip` is called. */
  skipTo(segment: RecordingAudioSegment): void {
    this.#placeBeforeSkip = this.#place;
    this.enterSegment(segment);
  }

  /** Returns to the position before the last skip. */
  undoSkip(): void {
    if (!this.#placeBeforeSkip) return;
    this.#place = this.#placeBeforeSkip;
    this.owner.save();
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
    prunePcmFrames(this.owner.kept.id, covered, this.#isLiveOnly).catch(() => {});
  }
}
