/** Sample rate of the system audio from native applications. They deliver mono 16-bit samples. */
export const systemAudioRate = 16_000;

/** Delay before the first chunk, in seconds, so that a chunk which arrives slightly late causes no gap. */
const leadTime = 0.02;

/** Plays chunks of 16-bit PCM, little-endian, one after another. */
export class PcmPlayer {
  readonly #playing = new Set<AudioBufferSourceNode>();
  #endsAt = 0;

  constructor(
    private readonly context: AudioContext,
    private readonly output: AudioNode,
  ) {}

  /** The length of the sound that hasn't been played yet, in seconds. */
  get queued(): number {
    return this.#endsAt - this.context.currentTime;
  }

  play(pcm: Uint8Array<ArrayBuffer>): void {
    const length = Math.floor(pcm.byteLength / 2);
    if (length === 0) return;
    const buffer = this.context.createBuffer(1, length, systemAudioRate);
    const samples = buffer.getChannelData(0);
    const view = new DataView(pcm.buffer, pcm.byteOffset);
    for (let index = 0; index < length; index += 1)
      samples[index] = view.getInt16(index * 2, true) / 0x8000;

    const source = this.context.createBufferSource();
    source.buffer = buffer;
    source.connect(this.output);
    source.addEventListener('ended', () => this.#playing.delete(source));
    this.#playing.add(source);
    const startsAt = Math.max(this.context.currentTime + leadTime, this.#endsAt);
    source.start(startsAt);
    this.#endsAt = startsAt + buffer.duration;
  }

  /** Resolves when all chunks have been played. */
  async playedOut(): Promise<void> {
    for (const source of this.#playing)
      await new Promise((resolve) => source.addEventListener('ended', resolve));
  }

  stop(): void {
    for (const source of this.#playing) source.stop();
    this.#playing.clear();
    this.#endsAt = 0;
  }
}
