/** What the shells deliver the system's sound in: mono 16-bit samples at this rate. */
export const systemAudioRate = 16_000;

/** Enough for a chunk to be ready when its turn comes. */
const leadTime = 0.02;

/** Plays chunks of little-endian 16-bit PCM one after another. */
export class PcmPlayer {
  readonly #playing = new Set<AudioBufferSourceNode>();
  #endsAt = 0;

  constructor(
    private readonly context: AudioContext,
    private readonly output: AudioNode,
  ) {}

  /** In seconds, what waits to be played. */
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

  /** Settles when all of it was heard. */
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
