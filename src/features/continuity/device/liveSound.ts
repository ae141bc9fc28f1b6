import type {
  RecordingAudioCursor,
  RecordingAudioSegment,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { isLiveOnly } from '../lostRecording.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import { inputOf } from './frameInput.ts';
import type { KeptRecording, SoundPosition } from './keptRecording.ts';
import { startOf } from './newRecording.ts';
import { RecordingPersistenceQueue } from './persistenceQueue.ts';
import { SoundFrames } from './soundFrames.ts';

interface CapturedFrame {
  frame: NewPcmFrame;
  /** The position at the end of the frame. */
  position: SoundPosition;
}

/** The recording to which the sound belongs. */
interface SoundOwner {
  readonly kept: KeptRecording;
  readonly signal: AbortSignal;
  assertActive(): void;
  save(): void;
}

/** Returns the position of the last stored frame. */
const storedPosition = ({ segment, cursor, sampleCount }: KeptRecording): SoundPosition => ({
  segment,
  cursor,
  sampleCount,
});

/** Returns the number of samples in the segment up to the end of a frame. */
const samplesUntil = (
  { mediaStartMs, sampleRate }: RecordingAudioSegment,
  { mediaEndMs }: RecordingAudioCursor,
): number => Math.round((Number(mediaEndMs - mediaStartMs) * sampleRate) / 1000);

/** The live sound of a recording: the position of the capture, and the captured frames. */
export class LiveSound {
  /** The position of the last captured frame, which may not be stored yet. `kept` has that of the last stored frame. */
  captured: SoundPosition;

  /** Called when frames of the current segment have been stored. */
  onAudioPersisted?: () => void;
  readonly frames: SoundFrames;
  /** The captured frames that aren't stored yet. */
  readonly #queue: RecordingPersistenceQueue<CapturedFrame>;
  /** The positions before the last skip to the current sound, in case the service refuses the skip. */
  #beforeSkip?: { captured: SoundPosition; stored: SoundPosition };

  constructor(private readonly owner: SoundOwner) {
    this.frames = new SoundFrames(owner.kept);
    this.captured = storedPosition(owner.kept);
    this.#queue = new RecordingPersistenceQueue((frames) => this.#store(frames));
  }

  /** Throws if there is no room for this many more bytes, because storing takes too long. */
  assertCapacity(bytes: number): void {
    this.#queue.assertCapacity(bytes);
  }

  /** Moves the position behind a new frame. Resolves when the frame is stored. */
  append(captured: CapturedFrame): Promise<void> {
    this.captured = captured.position;
    return this.#queue.append(captured, captured.frame.audio.byteLength);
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
    const { position } = frames.at(-1)!;
    // Don't change the stored position for a frame of an earlier segment, or if this page has lost the recording.
    if (signal.aborted || position.segment.segmentId !== kept.segment.segmentId) return;
    this.#moveTo(this.captured, position);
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
    const { segment, cursor: captured } = this.captured;
    const { cursor } = inputOf(last);
    if (cursor?.segmentId === segment.segmentId && cursor.sequence > captured.sequence) {
      const sampleCount = last.sampleCount ?? samplesUntil(segment, cursor);
      this.#moveTo({ segment, cursor, sampleCount });
    }
    owner.save();
  }

  /** Changes the position of the last captured frame, and that of the last stored one. */
  #moveTo(captured: SoundPosition, stored = captured): void {
    this.captured = captured;
    Object.assign(this.owner.kept, stored);
  }

  /** Continues the capture in this segment, after the last frame that the service has of it. */
  enterSegment(segment: RecordingAudioSegment, lastFrame = startOf(segment)): void {
    this.#moveTo({ segment, cursor: lastFrame, sampleCount: samplesUntil(segment, lastFrame) });
  }

  /** Continues with the current sound in this segment, until `undoSkip` is called. */
  skipTo(segment: RecordingAudioSegment): void {
    this.#beforeSkip = { captured: this.captured, stored: storedPosition(this.owner.kept) };
    this.enterSegment(segment);
  }

  /** Restores the positions from before the last skip. */
  undoSkip(): void {
    if (!this.#beforeSkip) return;
    this.#moveTo(this.#beforeSkip.captured, this.#beforeSkip.stored);
    this.owner.save();
  }
}
