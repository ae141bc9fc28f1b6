import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { addHostListener } from '#hosts/listeners.ts';
import type { MobilePlugins, NativeRecorderChunk } from '#hosts/mobile.ts';
import { readMobileFile } from '#hosts/mobileFile.ts';
import { ChunkDelivery, type NativeRecorderFrame } from './chunkDelivery.ts';
import { takePhoneRecorder } from './endLostRecording.ts';
import {
  answerOfPhone,
  chunkMs,
  getNativeRecorderPlugin,
  isNativeSampleRate,
  NATIVE_RECORDER_MIME_TYPE,
} from './recorderPlugin.ts';
import { noteWantedSession, removeNativeSessionMetadata } from './sessionMetadata.ts';
import { sessionsOfPage } from './sessionsOfPage.ts';

export interface NativeRecording {
  sessionId: string;
  file: Blob;
  durationMs: number;
}

type Plugin = MobilePlugins['NativeRecorder'];
type StateEvent = NonNullable<Plugin['events']>['state'];

/**
 * How long to wait for the last chunks, in milliseconds. Missing sound isn't lost, because the recorded file contains
 * it, too.
 */
const handoverPatienceMs = 10_000;

const inTime = async (handover: Promise<void>): Promise<boolean> =>
  (await withSoftTimeout(
    handover.then(() => true),
    handoverPatienceMs,
  )) === true;

const ignore = () => undefined;

/** A recording by the phone itself. The phone keeps every chunk until this page has the whole file. */
export class NativeRecorderCapture {
  onFrame?: (frame: NativeRecorderFrame) => unknown;
  onInterrupted?: (reason: string) => void;
  /** Undefined until the recording has started. */
  #delivery?: ChunkDelivery;
  #isRunning = false;
  #isStopping = false;
  #discarding?: Promise<unknown>;
  #stopListening = () => {};

  constructor(
    private readonly plugin: Plugin,
    readonly sampleRate: number,
    private readonly label: string,
  ) {}

  /** Undefined until the recording has started. */
  get sessionId(): string | undefined {
    return this.#delivery?.sessionId;
  }

  get deliveredMs(): number {
    return this.#delivery?.deliveredMs ?? 0;
  }

  async start(): Promise<void> {
    if (this.#delivery || this.#isStopping) return;
    await takePhoneRecorder();
    const { plugin, sampleRate, label } = this;
    const replayEarlyEvents = this.#listen();
    const started = plugin.start({ sampleRate, chunkMs, label });
    try {
      const { sessionId } = await answerOfPhone(started);
      sessionsOfPage.add(sessionId);
      const handOn = (frame: NativeRecorderFrame) => this.onFrame?.(frame);
      this.#delivery = new ChunkDelivery(plugin, sessionId, sampleRate, handOn);
    } catch (failure) {
      this.#stopListening();
      started.then(this.#endLateStart).catch(ignore);
      throw failure;
    }
    this.#isRunning = true;
    replayEarlyEvents();
  }

  /** Returns whether all sound so far was delivered in time. */
  async pause(): Promise<boolean> {
    if (!this.#delivery || this.#isStopping) return true;
    const wasRunning = this.#isRunning;
    this.#isRunning = false;
    if (wasRunning) await answerOfPhone(this.plugin.pause());
    return inTime(this.#delivery.catchUpWhole());
  }

  async resume(): Promise<void> {
    if (!this.#delivery || this.#isStopping || this.#isRunning) return;
    this.#isRunning = true;
    const resumed = this.plugin.resume();
    try {
      await answerOfPhone(resumed);
    } catch (failure) {
      this.#isRunning = false;
      resumed.then(this.#endLateResume).catch(ignore);
      throw failure;
    }
  }

  /** Delivers the missing chunks, unless the page is hidden on an iPhone. Returns whether that was done in time. */
  async drain(): Promise<boolean> {
    return !this.#delivery || inTime(this.#delivery.catchUp());
  }

  async stop(): Promise<NativeRecording> {
    const delivery = this.#delivery;
    if (!delivery) throw new Error('NativeRecorder was not started');
    this.#isStopping = true;
    try {
      return await this.#finish(delivery);
    } catch (failure) {
      // The phone keeps the file. The recovery fetches it when the user returns to the page.
      sessionsOfPage.delete(delivery.sessionId);
      throw failure;
    }
  }

  async #finish(delivery: ChunkDelivery): Promise<NativeRecording> {
    const { filePath, durationMs, lastSeq } = await answerOfPhone(this.plugin.stop());
    noteWantedSession(delivery.sessionId);
    await inTime(delivery.catchUpWhole()).catch(ignore);
    this.#stopListening();
    const { sessionId, lastSeq: uptoSeq } = delivery;
    if (uptoSeq !== lastSeq)
      console.warn(`[native-recorder] delivered ${uptoSeq}/${lastSeq} chunks before stop`);

    const file = await readMobileFile(filePath, NATIVE_RECORDER_MIME_TYPE);
    if (uptoSeq > 0) await this.plugin.ack({ sessionId, uptoSeq }).catch(ignore);
    return { sessionId, file, durationMs };
  }

  /** Deletes the recording from the phone. */
  async discard(): Promise<void> {
    const { sessionId } = this;
    if (!sessionId) return;
    this.#discarding ??= this.plugin.discard({ sessionId });
    try {
      await this.#discarding;
      removeNativeSessionMetadata(sessionId);
    } catch (failure) {
      // Forget the failed request, so that the next call tries again.
      this.#discarding = undefined;
      throw failure;
    }
  }

  /** Stops a recording that isn't needed, and deletes it. */
  async abandon(): Promise<void> {
    if (this.#isStopping) return;
    this.#isStopping = true;
    this.#stopListening();
    if (!this.sessionId) return;
    await this.plugin.stop().catch(ignore);
    await this.discard();
  }

  /** Ends a recording that the phone has started after the timeout, because nothing else would stop the recording. */
  readonly #endLateStart = async ({ sessionId }: { sessionId: string }): Promise<void> => {
    await this.plugin.stop().catch(ignore);
    await this.plugin.discard({ sessionId });
  };

  /** Pauses a phone that has resumed after the timeout, because the page shows the recording as paused. */
  readonly #endLateResume = async (): Promise<void> => {
    if (!this.#isRunning && !this.#isStopping) await this.plugin.pause();
  };

  /**
   * Listens to the events of the phone. Returns a function that handles the events from before the recording's id was
   * known.
   */
  #listen(): () => void {
    const early = { chunks: [] as NativeRecorderChunk[], states: [] as StateEvent[] };
    const takeChunk = (chunk: NativeRecorderChunk) => {
      if (!this.#delivery) early.chunks.push(chunk);
      else if (chunk.sessionId === this.sessionId) this.#delivery.take(chunk);
    };
    const takeState = (event: StateEvent) => {
      if (!this.#delivery) early.states.push(event);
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
}

/** Throws if the phone has no recorder, or doesn't support the sample rate. */
export function createNativeRecorderCapture(sampleRate: number, label = ''): NativeRecorderCapture {
  const plugin = getNativeRecorderPlugin();
  if (!plugin) throw new Error('NativeRecorder unavailable');
  const rate = Math.round(sampleRate);
  if (!isNativeSampleRate(rate)) throw new Error(`NativeRecorder does not support ${rate} Hz`);
  return new NativeRecorderCapture(plugin, rate, label);
}
