import { hashBlobSha256 } from '#base/hashBlob.ts';
import { createRecorder } from '#features/microphone/audio/createRecorder.ts';
import { RECORDING_AUDIO_BITS_PER_SECOND } from '../copies/limits.ts';
import type { SegmentedRecordingSegment } from '../copies/pieces.ts';
import type { CaptureClock, ManagedAudioSegment } from './captureClock.ts';

interface Encoder {
  recorder: MediaRecorder;
  startTime: number;
  /** Set when the encoder is stopped. */
  stopTime?: number;
  /** Settles when the live audio of this segment has been captured and stored. */
  drained?: Promise<unknown>;
  managed?: Pick<SegmentedRecordingSegment, 'captureSegmentId' | 'captureSegmentOffsetMs'>;
}

interface SegmentPlan {
  localId: string;
  stream: MediaStream;
  mimeType: string;
  durationMs: number;
  clock: CaptureClock;
  /** Returns the live audio of a managed recording since the last pause. A segment must not contain a pause. */
  managed?: () => ManagedAudioSegment;
  store(segment: SegmentedRecordingSegment): Promise<unknown>;
}

/** In bytes. A smaller file contains no sound, because its encoder was stopped too early. */
const smallestFile = 200;
/** An empty file is an error only if its segment lasted longer than this. */
const shortestSoundMs = 1000;

/** Records a stream as segments, each of which can be played by itself. */
export class SegmentEncoders {
  readonly #active = new Set<Encoder>();
  #current?: Encoder;
  #stored = Promise.resolve();
  #sequence = 0;
  /** Time of the last recorded sound. */
  #endTime = 0;
  #rotation?: { timer: ReturnType<typeof setTimeout>; due: number };
  /** Time that was left until the end of the segment when the user paused, in milliseconds. */
  #remaining?: number;
  #isOver = false;
  /** Error that stopped the segments before the end of the recording. `PrimaryCopy` continues without segments. */
  #failure?: unknown;

  constructor(private readonly plan: SegmentPlan) {}

  get endTime(): number {
    return this.#endTime;
  }

  get count(): number {
    return this.#sequence;
  }

  start(): void {
    if (this.#isOver) return;
    const { stream, mimeType, clock } = this.plan;
    try {
      const recorder = createRecorder(stream, {
        mimeType,
        audioBitsPerSecond: RECORDING_AUDIO_BITS_PER_SECOND,
      });
      const encoder: Encoder = {
        recorder,
        startTime: clock.now(),
        managed: this.#placeInManagedAudio(),
      };
      recorder.start();
      this.#current = encoder;
      this.#stored = Promise.all([this.#record(encoder), this.#stored]).then(([segment]) =>
        this.#store(segment),
      );
      this.#stored.catch((failure: unknown) => this.abandon(failure));
      this.#rotateIn(this.plan.durationMs);
    } catch (failure) {
      this.abandon(failure);
    }
  }

  #placeInManagedAudio(): Encoder['managed'] {
    const { clock, managed } = this.plan;
    if (!managed) return undefined;
    const { segmentId, mediaStartMs } = managed();
    const offset = clock.mediaTimeMs() - Number(mediaStartMs);
    return {
      captureSegmentId: segmentId,
      captureSegmentOffsetMs: String(Math.max(0, offset)),
    };
  }

  #record(encoder: Encoder): Promise<{ encoder: Encoder; blob: Blob; stopTime: number }> {
    const { recorder } = encoder;
    const { clock, mimeType } = this.plan;
    const pieces: Blob[] = [];
    this.#active.add(encoder);
    return new Promise((resolve, reject) => {
      recorder.ondataavailable = ({ data }) => void (data.size > 0 && pieces.push(data));
      recorder.onerror = () => reject(new Error('MediaRecorder segment failed'));
      recorder.onstop = async () => {
        this.#active.delete(encoder);
        const stopTime = encoder.stopTime ?? clock.now();
        const drainedAt = (await encoder.drained?.then(clock.now.bind(clock), () => 0)) ?? 0;
        const endTime = Math.max(stopTime, drainedAt);
        this.#endTime = Math.max(this.#endTime, endTime);
        resolve({ encoder, blob: new Blob(pieces, { type: mimeType }), stopTime: endTime });
      };
    });
  }

  async #store({
    encoder,
    blob,
    stopTime,
  }: {
    encoder: Encoder;
    blob: Blob;
    stopTime: number;
  }): Promise<void> {
    const { localId, clock, store } = this.plan;
    const { startTime, managed } = encoder;
    const isEmpty = blob.size < smallestFile;
    if (this.#failure || (isEmpty && stopTime - startTime < shortestSoundMs)) return;
    if (isEmpty) throw new Error('Recording segment is empty');
    const sequence = this.#sequence + 1;
    await store({
      id: `${localId}:${sequence}`,
      localId,
      sequence,
      startOffsetMs: Math.max(0, Math.round(startTime - clock.startedAt)),
      candidateDurationMs: Math.max(1, Math.round(stopTime - startTime)),
      blob,
      sha256: await hashBlobSha256(blob),
      ...managed,
      phase: 'LOCAL_ONLY',
      updatedAt: Date.now(),
    });
    this.#sequence = sequence;
  }

  #rotateIn(delay: number): void {
    this.#endRotation();
    this.#rotation = { timer: setTimeout(() => this.#rotate(), delay), due: Date.now() + delay };
  }

  #endRotation(): void {
    clearTimeout(this.#rotation?.timer);
    this.#rotation = undefined;
  }

  /** Starts the next encoder before the current one stops, so that no sound is lost between them. */
  #rotate(): void {
    const last = this.#current;
    if (!last || last.recorder.state === 'inactive') return;
    this.start();
    // Read the clock only now, because the old encoder has continued to record while the next encoder started.
    last.stopTime = this.plan.clock.now();
    last.recorder.stop();
  }

  #stopCurrent(drained?: Promise<unknown>): void {
    const encoder = this.#current;
    this.#current = undefined;
    this.#endRotation();
    if (!encoder || encoder.recorder.state === 'inactive') return;
    Object.assign(encoder, { stopTime: this.plan.clock.now(), drained });
    encoder.recorder.stop();
  }

  pause(drained?: Promise<unknown>): void {
    if (this.plan.managed) return this.#stopCurrent(drained);
    this.#remaining = Math.max(0, (this.#rotation?.due ?? 0) - Date.now());
    this.#endRotation();
    if (this.#current?.recorder.state === 'recording') this.#current.recorder.pause();
  }

  resume(): void {
    if (this.plan.managed) return this.start();
    if (this.#current?.recorder.state !== 'paused') return;
    this.#current.recorder.resume();
    this.#rotateIn(this.#remaining ?? this.plan.durationMs);
  }

  /** Waits until the last segment is stored. Throws if any segment has failed. */
  async finish(): Promise<void> {
    this.#stopCurrent();
    this.#isOver = true;
    await this.#stored;
    if (this.#failure) throw this.#failure;
    if (this.#sequence === 0) throw new Error('Recording did not produce an audio segment');
  }

  /** Stops all encoders after a failure, and starts no new ones. */
  abandon(failure: unknown): void {
    this.#failure ??= failure;
    this.#isOver = true;
    this.#endRotation();
    for (const { recorder } of this.#active) if (recorder.state !== 'inactive') recorder.stop();
  }
}
