/** Replaces the audio context if the phone's own recorder captures the sound. */
export class NativeAudioClock extends EventTarget {
  state: AudioContextState = 'running';
  readonly #startedAt = performance.now();

  constructor(readonly sampleRate: number) {
    super();
  }

  /** In seconds, as in an audio context. */
  get currentTime(): number {
    return (performance.now() - this.#startedAt) / 1000;
  }

  async resume(): Promise<void> {
    this.#enter('running');
  }

  async suspend(): Promise<void> {
    this.#enter('suspended');
  }

  async close(): Promise<void> {
    this.#enter('closed');
  }

  #enter(state: AudioContextState): void {
    if (this.state === 'closed' || this.state === state) return;
    this.state = state;
    this.dispatchEvent(new Event('statechange'));
  }
}

export const createNativeAudioClock = (sampleRate: number): NativeAudioClock =>
  new NativeAudioClock(sampleRate);
