import { fromBase64 } from '#hosts/base64.ts';
import { addHostListener } from '#hosts/listeners.ts';
import { getMobilePlatform, type MobilePlugins, type NativeRecorderChunk } from '#hosts/mobile.ts';
import { readMobileFile } from '#hosts/mobileFile.ts';
import {
  chunksPerRead,
  getNativeRecorderPlugin,
  isNativeSampleRate,
  NATIVE_RECORDER_MIME_TYPE,
} from './recorderPlugin.ts';
import { removeNativeSessionMetadata } from './sessionMetadata.ts';

export interface NativeRecorderFrame {
  /** Mono 16-bit little-endian samples. */
  pcm: Uint8Array<ArrayBuffer>;
  /** From 0 to 1. */
  level: number;
  startMs: number;
  durationMs: number;
}

/** What the phone has recorded, as it gives it once the recording has ended. */
export interface NativeRecording {
  sessionId: string;
  file: Blob;
  durationMs: number;
}

type Plugin = MobilePlugins['NativeRecorder'];
type StateEvent = NonNullable<Plugin['events']>['state'];

const chunkMs = 200;
const bytesPerSample = 2;

/** An iPhone lets a hidden page do too little to keep up with the sound: it comes once the page is seen again. */
const isDeliverable = (): boolean => getMobilePlatform() !== 'ios' || !document.hidden;

const ignore = () => undefined;

/**
 * One recording by the phone itself. The phone keeps every chunk until the whole file has arrived here, so a chunk that
 * was missed is read again, and each is handed on once and in its order.
 */
export class NativeRecorderCapture {
  /** Absent until the recording has started. */
  sessionId?: string;
  onFrame?: (frame: NativeRecorderFrame) => unknown;
  onInterrupted?: (reason: string) => void;
  #lastSeq = 0;
  #deliveredSamples = 0;
  #deliveries: Promise<void> = Promise.resolve();
  #isRunning = false;
  #isStopping = false;
  #isDiscarded = false;
  #stopListening = () => {};

  constructor(
    private readonly plugin: Plugin,
    readonly sampleRate: number,
    private readonly label: string,
  ) {}

  get deliveredMs(): number {
    return this.#toMs(this.#deliveredSamples);
  }

  async start(): Promise<void> {
    if (this.sessionId || this.#isStopping) return;
    const replayEarlyEvents = this.#listen();
    const { plugin, sampleRate, label } = this;
    try {
      this.sessionId = (await plugin.start({ sampleRate, chunkMs, label })).sessionId;
    } catch (failure) {
      this.#stopListening();
      throw failure;
    }
    this.#isRunning = true;
    replayEarlyEvents();
  }

  /** Resolves once everything recorded so far was delivered. */
  async pause(): Promise<void> {
    if (!this.sessionId || this.#isStopping) return;
    const wasRunning = this.#isRunning;
    this.#isRunning = false;
    if (wasRunning) await this.plugin.pause();
    await this.#queue(() => this.#catchUp({ isHiddenToo: true }));
  }

  async resume(): Promise<void> {
    if (!this.sessionId || this.#isStopping || this.#isRunning) return;
    this.#isRunning = true;
    try {
      await this.plugin.resume();
    } catch (failure) {
      this.#isRunning = false;
      throw failure;
    }
  }

  drain = (): Promise<void> => this.#queue(() => this.#catchUp());

  async stop(): Promise<NativeRecording> {
    const { sessionId, plugin } = this;
    if (!sessionId) throw new Error('NativeRecorder was not started');
    this.#isStopping = true;
    const { filePath, durationMs, lastSeq } = await plugin.stop();
    await this.#queue(() => this.#catchUp({ isHiddenToo: true })).catch(ignore);
    await this.#deliveries;
    this.#stopListening();
    if (this.#lastSeq !== lastSeq)
      console.warn(`[native-recorder] delivered ${this.#lastSeq}/${lastSeq} chunks before stop`);

    const file = await readMobileFile(filePath, NATIVE_RECORDER_MIME_TYPE);
    if (this.#lastSeq > 0) await plugin.ack({ sessionId, uptoSeq: this.#lastSeq }).catch(ignore);
    return { sessionId, file, durationMs };
  }

  /** Deletes what the phone keeps of the recording. */
  async discard(): Promise<void> {
    if (!this.sessionId || this.#isDiscarded) return;
    this.#isDiscarded = true;
    await this.plugin.discard({ sessionId: this.sessionId });
    removeNativeSessionMetadata(this.sessionId);
  }

  /** Stops and deletes a recording that nobody wants. */
  async abandon(): Promise<void> {
    if (this.#isStopping) return;
    this.#isStopping = true;
    this.#stopListening();
    if (!this.sessionId) return;
    await this.plugin.stop().catch(ignore);
    await this.discard();
  }

  #toMs = (samples: number): number => (samples * 1000) / this.sampleRate;

  /** The phone may tell of the recording before it has named it: that is kept, and replayed by what this gives. */
  #listen(): () => void {
    const early = { chunks: [] as NativeRecorderChunk[], states: [] as StateEvent[] };
    const takeChunk = (chunk: NativeRecorderChunk) => {
      if (!this.sessionId) early.chunks.push(chunk);
      else if (chunk.sessionId === this.sessionId) this.#takeChunk(chunk);
    };
    const takeState = (event: StateEvent) => {
      if (!this.sessionId) early.states.push(event);
      else if ((event.sessionId ?? this.sessionId) === this.sessionId) this.#takeState(event);
    };
    const catchUpWhenSeen = () => {
      if (!document.hidden) this.drain().catch(ignore);
    };
    const listeners = [
      addHostListener(this.plugin, 'chunk', takeChunk),
      addHostListener(this.plugin, 'state', takeState),
    ];
    document.addEventListener('visibilitychange', catchUpWhenSeen);
    this.#stopListening = () => {
      for (const { remove } of listeners) remove();
      document.removeEventListener('visibilitychange', catchUpWhenSeen);
    };
    return () => {
      early.chunks.forEach(takeChunk);
      early.states.forEach(takeState);
    };
  }

  #takeState({ state, reason = 'interrupted' }: StateEvent): void {
    if (state === 'interrupted') this.onInterrupted?.(reason);
  }

  #takeChunk(chunk: NativeRecorderChunk): void {
    if (!isDeliverable()) return;
    const deliver = async () => {
      if (!isDeliverable() || chunk.seq <= this.#lastSeq) return;
      if (!(await this.#deliver(chunk))) await this.#catchUp();
    };
    this.#queue(deliver).catch(ignore);
  }

  #queue(delivery: () => Promise<void>): Promise<void> {
    const delivered = this.#deliveries.then(delivery);
    this.#deliveries = delivered.catch((failure) =>
      console.error('[native-recorder] delivery failed, will retry from disk', failure),
    );
    return delivered;
  }

  /** Reads what is missing from the phone. */
  async #catchUp({ isHiddenToo = false } = {}): Promise<void> {
    const sessionId = this.sessionId!;
    const mayDeliver = () => isHiddenToo || isDeliverable();
    while (mayDeliver()) {
      const afterSeq = this.#lastSeq;
      const page = await this.plugin.readChunks({ sessionId, afterSeq, limit: chunksPerRead });
      for (const chunk of page.chunks) {
        if (!mayDeliver()) return;
        if (chunk.seq > this.#lastSeq && !(await this.#deliver(chunk))) return;
      }
      if (!page.hasMore || this.#lastSeq === afterSeq) return;
    }
  }

  /** Refuses a chunk that is not the next one. */
  async #deliver({ seq, data, level = 0 }: NativeRecorderChunk): Promise<boolean> {
    if (seq !== this.#lastSeq + 1) return false;
    const bytes = fromBase64(data);
    const samples = Math.floor(bytes.length / bytesPerSample);
    const taken = this.onFrame?.({
      pcm: bytes.slice(0, samples * bytesPerSample),
      level: Math.min(1, Math.max(0, level)),
      startMs: this.deliveredMs,
      durationMs: this.#toMs(samples),
    });
    if (getMobilePlatform() === 'ios') await taken;
    this.#deliveredSamples += samples;
    this.#lastSeq = seq;
    return true;
  }
}

/** Fails where the phone has no recorder, or none for the sample rate. */
export function createNativeRecorderCapture(sampleRate: number, label = ''): NativeRecorderCapture {
  const plugin = getNativeRecorderPlugin();
  if (!plugin) throw new Error('NativeRecorder unavailable');
  const rate = Math.round(sampleRate);
  if (!isNativeSampleRate(rate)) throw new Error(`NativeRecorder does not support ${rate} Hz`);
  return new NativeRecorderCapture(plugin, rate, label);
}
