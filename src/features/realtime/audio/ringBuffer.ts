import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import { placeBefore } from '#features/continuity/pcm.ts';

/** Keeps the newest audio of a session, so that frames that were lost with a socket can be sent again. */
export class PcmFrameRingBuffer {
  #frames: RealtimeAudioFrame[] = [];
  #byteCount = 0;
  #maximumBytes: number;

  constructor(maximumBytes: number) {
    this.#maximumBytes = Math.max(0, maximumBytes);
  }

  get byteCount(): number {
    return this.#byteCount;
  }

  /** The number of the newest frame, or 0 if there are no frames. */
  get lastSequence(): bigint {
    return this.#frames.at(-1)?.sequence ?? 0n;
  }

  /** Changes the limit. Like `append`, returns the frames that were deleted because they no longer fit. */
  setMaximumBytes(bytes: number): RealtimeAudioFrame[] {
    this.#maximumBytes = Math.max(0, bytes);
    return this.#trim();
  }

  append(frame: RealtimeAudioFrame): RealtimeAudioFrame[] {
    if (frame.sequence <= 0n || frame.audio.byteLength === 0 || this.#maximumBytes === 0) return [];
    this.#frames.push(frame);
    this.#byteCount += frame.audio.byteLength;
    return this.#trim();
  }

  snapshot(): RealtimeAudioFrame[] {
    return [...this.#frames];
  }

  replace(frames: readonly RealtimeAudioFrame[]): void {
    this.clear();
    for (const frame of frames) this.append(frame);
  }

  clear(): void {
    this.#frames = [];
    this.#byteCount = 0;
  }

  /** Deletes the frames that the service has received, except for the newest of them, up to `keepBytes`. */
  acknowledgeThrough(sequence: bigint, keepBytes = 0): RealtimeAudioFrame[] {
    if (sequence <= 0n) return [];
    const next = this.#frames.findIndex((frame) => frame.sequence > sequence);
    const end = next < 0 ? this.#frames.length : next;
    return this.#dropFirst(placeBefore(this.#frames, end, keepBytes));
  }

  /** Deletes the oldest frames beyond the limit, but never the newest frame. */
  #trim(): RealtimeAudioFrame[] {
    let count = 0;
    for (let bytes = this.#byteCount; bytes > this.#maximumBytes; count += 1) {
      if (count >= this.#frames.length - 1) break;
      bytes -= this.#frames[count]!.audio.byteLength;
    }
    return this.#dropFirst(count);
  }

  #dropFirst(count: number): RealtimeAudioFrame[] {
    const dropped = this.#frames.splice(0, count);
    for (const { audio } of dropped) this.#byteCount -= audio.byteLength;
    return dropped;
  }
}
