import { currentTake } from '#features/recorderState/currentTake.ts';
import type {
  RecordingAudioCursor,
  RecordingAudioSegment,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { isLiveOnly } from '../lostRecording.ts';
import { pcmBytesPerSecond } from '../pcm.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import { inputOf } from './frameInput.ts';
import type { KeptRecording } from './keptRecording.ts';
import { startOf } from './newRecording.ts';
import { RecordingPersistenceQueue } from './persistenceQueue.ts';
import { SoundFrames } from './soundFrames.ts';

/** Returns how many seconds of sound are collected for one write. Each write wakes up the whole browser. */
function secondsPerWrite(): number {
  // An iPhone delivers more frames only when the previous ones are stored, so store each frame at once.
  if (currentTake()?.sound?.phone) return 0;
  // In a hidden page, the frames wait for the encoder's next chunk, which comes every second, and are written at the
  // same time. In a visible page, the user would have to wait longer for the live transcript.
  return document.hidden ? 1.5 : 0.6;
}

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

/** The live sound of a recording: the position of the capture, and the captured frames. */
export class LiveSound {
  /**
   * The position of the last captured frame, which may not be stored yet. `sampleCount` is the number of samples in the
   * segment up to the end of that frame.
   */
  cursor: RecordingAudioCursor;
  sampleCount: number;

  /** Called when frames of the current segment have been stored. */
  onAudioPersisted?: () => void;

  readonly frames: SoundFrames;
  /** The captured frames that aren't stored yet. */
  readonly #queue: RecordingPersistenceQueue<CapturedFrame>;
  /** The position before the last skip to the current sound, in case the service refuses the skip. */
  #placeBeforeSkip?: CapturePlace;

  constructor(private readonly owner: SoundOwner) {
    this.frames = new SoundFrames(owner.kept);
    this.cursor = owner.kept.cursor;
    this.sampleCount = owner.kept.sampleCount;
    this.#queue = new RecordingPersistenceQueue(
      (frames) => this.#store(frames),
      undefined,
      () => secondsPerWrite() * pcmBytesPerSecond(owner.kept.segment.sampleRate),
    );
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
    await this.frames.put(frames.map(({ frame }) => frame));
    const { kept, signal } = this.owner;
    const { cursor, frame } = frames.at(-1)!;
    // Don't change the stored position for a frame of an earlier segment, or if this page has lost the recording.
    if (signal.aborted || cursor.segmentId !== kept.segment.segmentId) return;
    Object.assign(kept, { cursor, sampleCount: frame.sampleCount });
    this.onAudioPersisted?.();
  }

  /** Moves the position behind the last stored frame, because the position in the record may be older. */
  async restorePosition(): Promise<void> {
    const { owner } = this;
    const { kept } = owner;
    if (!isLiveOnly(kept)) await this.flush();
    const last = await this.frames.last();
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
}
