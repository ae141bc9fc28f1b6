// Runs on the browser's audio thread. The build makes a separate file of this module, so it can't import anything.

declare const sampleRate: number;
declare const currentTime: number;
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void;

/** A request from the page. A new generation begins with each reset. */
export type CaptureRequest = { type: 'reset' | 'flush'; generation: number } | { type: 'end' };

export interface CaptureFrame {
  /** Mono samples of 16 bits, little-endian. */
  pcm: ArrayBuffer;
  /** The root mean square of the samples. */
  rms: number;
  generation: number;
  /** When the frame was full, in seconds on the clock of the audio context. */
  capturedAt: number;
}

export type CaptureAnswer =
  | CaptureFrame
  | { type: 'flushed'; generation: number }
  | { type: 'ended' };

const frameSeconds = 0.2;

class CaptureProcessor extends AudioWorkletProcessor {
  readonly #samples = new Float32Array(Math.max(1, Math.round(sampleRate * frameSeconds)));
  #filled = 0;
  #generation = 0;
  #isStopped = false;
  #isEnded = false;

  constructor() {
    super();
    this.port.onmessage = ({ data }: MessageEvent<CaptureRequest>) => this.#handle(data);
  }

  /**
   * Returns true as long as the processor is needed. The browser frees the memory of the audio context only after this
   * returns false.
   */
  process([channels]: Float32Array[][]): boolean {
    if (this.#isEnded) {
      this.port.postMessage({ type: 'ended' } satisfies CaptureAnswer);
      return false;
    }
    const [sound] = channels ?? [];
    for (let taken = 0; sound && taken < sound.length && !this.#isStopped;) {
      const room = this.#samples.length - this.#filled;
      const piece = sound.subarray(taken, taken + room);
      this.#samples.set(piece, this.#filled);
      this.#filled += piece.length;
      taken += piece.length;
      if (this.#filled === this.#samples.length) this.#deliverFrame();
    }
    return true;
  }

  #handle(request: CaptureRequest): void {
    if (request.type === 'end') {
      this.#isEnded = true;
      return;
    }
    const { type, generation } = request;
    if (!Number.isSafeInteger(generation)) return;
    if (type === 'reset') {
      this.#generation = generation;
      this.#filled = 0;
      this.#isStopped = false;
    }
    if (type === 'flush' && generation === this.#generation) {
      this.#isStopped = true;
      if (this.#filled > 0) this.#deliverFrame();
      this.port.postMessage({ type: 'flushed', generation } satisfies CaptureAnswer);
    }
  }

  #deliverFrame(): void {
    const pcm = new Int16Array(this.#filled);
    let squares = 0;
    for (let index = 0; index < pcm.length; index += 1) {
      const value = Math.max(-1, Math.min(1, this.#samples[index]!));
      pcm[index] = value * (value < 0 ? 32_768 : 32_767);
      squares += value * value;
    }
    this.#filled = 0;
    const frame: CaptureFrame = {
      pcm: pcm.buffer,
      rms: Math.sqrt(squares / pcm.length),
      generation: this.#generation,
      capturedAt: currentTime,
    };
    this.port.postMessage(frame, [frame.pcm]);
  }
}

registerProcessor('vorlane-realtime-audio-capture', CaptureProcessor);
