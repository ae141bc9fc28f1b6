import { clamp } from '#base/clamp.ts';
import { fromBase64 } from '#hosts/base64.ts';
import { getMobilePlatform, type MobilePlugins, type NativeRecorderChunk } from '#hosts/mobile.ts';
import { answerOfPhone, chunksPerRead } from './recorderPlugin.ts';

export interface NativeRecorderFrame {
  /** Mono 16-bit samples, little-endian. */
  pcm: Uint8Array<ArrayBuffer>;
  /** A value from 0 to 1. */
  level: number;
  startMs: number;
  durationMs: number;
}

const bytesPerSample = 2;

/**
 * Whether this page can process sound now. A hidden page on an iPhone gets the sound when the page is visible again.
 */
const isDeliverable = (): boolean => getMobilePlatform() !== 'ios' || !document.hidden;

const ignore = () => undefined;

/** Delivers the sound of a recording, each chunk once and in order. Missing chunks are read from the phone. */
export class ChunkDelivery {
  /** The number of the last delivered chunk. */
  lastSeq = 0;
  #samples = 0;
  #deliveries: Promise<void> = Promise.resolve();

  constructor(
    private readonly plugin: MobilePlugins['NativeRecorder'],
    readonly sessionId: string,
    private readonly sampleRate: number,
    private readonly onFrame: (frame: NativeRecorderFrame) => unknown,
  ) {}

  get deliveredMs(): number {
    return this.#toMs(this.#samples);
  }

  /** Handles a chunk that the phone has just recorded. */
  take(chunk: NativeRecorderChunk): void {
    if (!isDeliverable()) return;
    const deliver = async () => {
      if (!isDeliverable() || chunk.seq <= this.lastSeq) return;
      if (chunk.seq === this.lastSeq + 1) await this.#deliver([chunk]);
      else await this.#readMissing(isDeliverable);
    };
    this.#queue(deliver).catch(ignore);
  }

  catchUp = (): Promise<void> => this.#queue(() => this.#readMissing(isDeliverable));

  /** Delivers everything that was recorded so far, even to a hidden page. */
  catchUpWhole = (): Promise<void> => this.#queue(() => this.#readMissing(() => true));

  #toMs = (samples: number): number => (samples * 1000) / this.sampleRate;

  #queue(delivery: () => Promise<void>): Promise<void> {
    const delivered = this.#deliveries.then(delivery);
    this.#deliveries = delivered.catch((failure) =>
      console.error('[native-recorder] delivery failed, will retry from disk', failure),
    );
    return delivered;
  }

  async #readMissing(mayDeliver: () => boolean): Promise<void> {
    const { plugin, sessionId } = this;
    while (mayDeliver()) {
      const afterSeq = this.lastSeq;
      const page = await answerOfPhone(
        plugin.readChunks({ sessionId, afterSeq, limit: chunksPerRead }),
      );
      if (!mayDeliver()) return;
      await this.#deliver(page.chunks);
      if (!page.hasMore || this.lastSeq === afterSeq) return;
    }
  }

  /**
   * Delivers chunks up to the first gap. On an iPhone, waits until they are stored, because there may be an hour of
   * sound.
   */
  async #deliver(chunks: NativeRecorderChunk[]): Promise<void> {
    const stored: unknown[] = [];
    for (const chunk of chunks)
      if (chunk.seq === this.lastSeq + 1) stored.push(this.#handOn(chunk));
    if (getMobilePlatform() === 'ios') await Promise.all(stored);
  }

  #handOn({ seq, data, level = 0 }: NativeRecorderChunk): unknown {
    const bytes = fromBase64(data);
    const samples = Math.floor(bytes.length / bytesPerSample);
    const stored = this.onFrame({
      pcm: bytes.slice(0, samples * bytesPerSample),
      level: clamp(level, 0, 1),
      startMs: this.deliveredMs,
      durationMs: this.#toMs(samples),
    });
    this.#samples += samples;
    this.lastSeq = seq;
    return stored;
  }
}
