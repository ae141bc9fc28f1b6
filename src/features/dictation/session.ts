/*
 * Runs one dictation, from opening the microphone to delivering the final text through callbacks.
 * `open` gets the microphone and then a socket; once the socket is open, blocks of sound go out as
 * numbered protobuf messages, and the answers are turned into calls of the options' callbacks. A
 * run moves from opening to recording, stopped and ended, and can end early from any phase. Every
 * ending goes through `#end`, which releases the microphone, timers and socket once, and aborts
 * the signal that the asynchronous steps check.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { randomUuid } from '#base/random.ts';
import { audioLevelFromSamples } from '#features/microphone/audio/levels.ts';
import { floatToPcm16 } from '#features/microphone/audio/pcm16.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import { ensureMicrophoneAccess } from '#features/microphone/devices/guard.ts';
import { openMicrophoneStream } from '#features/microphone/devices/openStream.ts';
import { captureErrorMessage } from '#features/microphone/errorMessage.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import { DictationScene } from '#schema/vorlane/recording/v1/dictation_capabilities_pb.ts';
import {
  DictationClientMessageSchema,
  type DictationCompleted,
  type DictationServerMessage,
  DictationServerMessageSchema,
} from '#schema/vorlane/recording/v1/dictation_pb.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import type {
  DictationCapabilitiesRecord,
  DictationFeedbackInput,
  DictationSceneName,
} from './calls.ts';
import { dictationEncoding } from './capabilities.ts';
import { feedFromMicrophone, type MicrophoneFeed } from './microphoneFeed.ts';
import { dictationMetrics, type DictationTimes } from './timings.ts';

export type DictationStatus = 'idle' | 'connecting' | 'recording' | 'processing';

export interface DictationOutcome {
  session_id: string;
  raw_text: string;
  refined_text: string;
  /** Whether the service could not polish the text properly. */
  degraded: boolean;
  audio_duration_ms: number;
  metrics: DictationFeedbackInput['metrics'];
}

export interface DictationSessionOptions {
  scene: DictationSceneName;
  capabilities: DictationCapabilitiesRecord;
  /**
   * The last status is "idle". It comes before `onFailed`, but after `onCompleted`.
   */
  onStatus: (status: DictationStatus) => void;
  /** Receives the whole text so far, which the service may still revise. */
  onPartial: (text: string) => void;
  /**
   * Receives the final unpolished text. No `onPartial` with an older text follows it from the
   * timer.
   */
  onRawFinal: (text: string) => void;
  onCompleted: (outcome: DictationOutcome) => void;
  /** Called when the dictation ends because it has reached the service's maximum duration. */
  onTimeLimit: () => void;
  /** Receives an error message for the user. */
  onFailed: (message: string) => void;
  /** Receives the sound level, from 0 to 1. */
  onLevel?: (level: number) => void;
}

export interface DictationSessionHandle {
  readonly sessionId: string;
  /** Stops the microphone, and waits for the final text. */
  stop: () => void;
  /** Ends the dictation without waiting for its text. */
  cancel: () => void;
}

type Frame = MessageInitShape<typeof DictationClientMessageSchema>['frame'];

/**
 * The rate asked of the browser. The start message reports the rate that the audio context really
 * has.
 */
const sampleRate = 16_000;
/**
 * Upper bound for an audio message, even if the service's capabilities allow more.
 */
const maxFrameBytes = 1024 * 1024;
/** The field is updated at most once in this time, even if the service sends text more often. */
const partialIntervalMs = 80;
/**
 * Timeout for each response after the user has stopped speaking. Without a network, a socket may take minutes to close.
 */
const responseTimeoutMs = 10_000;
/** An empty text is an error only after a longer dictation. In a shorter one, the user may not have spoken. */
const shortestSpeechMs = 2000;

/**
 * Uses the error's own message if it has one, and otherwise the general text. A failure that is
 * null or undefined also gets the general text.
 */
const messageOf = (failure: unknown, fallback: TextKey): string =>
  (failure as Error | undefined)?.message ? captureErrorMessage(failure) : t(fallback);

/** Sends the sound of the microphone to the service, and receives the text. */
class DictationRun implements DictationSessionHandle {
  readonly sessionId = `vorlane-web-${randomUuid()}`;
  readonly #options: DictationSessionOptions;
  #phase: 'opening' | 'recording' | 'stopped' | 'ended' = 'opening';
  /**
   * Aborted when the run ends. This removes the listeners on the tracks and the socket, and tells
   * `open` to drop whatever it is still waiting for.
   */
  readonly #life = new AbortController();
  #stream?: MediaStream;
  #feed?: MicrophoneFeed;
  #socket?: WebSocket;
  /**
   * The sequence number of the next message to the service, starting at 0.
   */
  #sent = 0n;
  /**
   * The highest sequence number received. As it starts at 0, the service's first message needs at
   * least 1.
   */
  #received = 0n;
  #selfStop?: ReturnType<typeof setTimeout>;
  #responseTimeout?: ReturnType<typeof setTimeout>;
  /**
   * The newest text that hasn't been shown yet. It is set exactly as long as its timer is pending.
   */
  #partial?: { text: string; timer: ReturnType<typeof setTimeout> };
  #times: DictationTimes = { started: 0 };

  constructor(options: DictationSessionOptions) {
    this.#options = options;
  }

  /**
   * The user may stop or cancel during each `await`, so the signal is checked after each one.
   */
  async open(): Promise<void> {
    this.#options.onStatus('connecting');
    const { signal } = this.#life;
    try {
      // Without permission the run ends with the status "idle" and no call of `onFailed` from
      // here.
      if ((await ensureMicrophoneAccess('dictation')) !== 'granted') return this.#end();
      if (signal.aborted) return;
      const stream = await openMicrophoneStream(undefined, signal);
      // `#end` has already run and didn't know this stream, so it has to be stopped here or the
      // microphone would stay on. The same holds for the socket below.
      if (signal.aborted) return stopStreamTracks(stream);
      this.#stream = stream;
      // The browser fires `ended` when the microphone is unplugged.
      for (const track of stream.getTracks())
        track.addEventListener('ended', () => this.stop(), { signal });
      const socket = await openStream('/ws/dictation', streamSubprotocols.dictation);
      if (signal.aborted) return socket.close();
      this.#socket = socket;
      socket.addEventListener('open', () => this.#begin(), { signal });
      socket.addEventListener('message', ({ data }) => this.#receive(data), { signal });
      socket.addEventListener('close', () => this.fail(t('dictation.disconnected')), { signal });
    } catch (failure) {
      // Once the run has ended, a rejected step may be just the result of the abort, and isn't
      // reported.
      if (!signal.aborted) this.fail(messageOf(failure, 'dictation.unavailable'));
    }
  }

  /**
   * Called by the user, by a track that ends and by the time limit. While the run is still
   * opening, there is no sound to transcribe, so it ends at once. Repeated calls do nothing.
   */
  stop(): void {
    if (this.#phase === 'opening') return this.#end();
    if (this.#phase !== 'recording') return;
    this.#phase = 'stopped';
    this.#times.stopped = performance.now();
    // The sound is cut off before the stop message is sent, so no audio message can follow it.
    this.#releaseAudio();
    // If the socket is closing, its `close` event ends the dictation.
    if (this.#socket!.readyState !== WebSocket.OPEN) return;
    this.#send({ case: 'stop', value: {} });
    this.#startResponseTimeout();
    this.#options.onStatus('processing');
  }

  cancel(): void {
    // The service is told only during the recording. In the other phases, closing the socket has
    // to do.
    if (this.#phase === 'recording' && this.#socket!.readyState === WebSocket.OPEN)
      this.#send({ case: 'cancel', value: {} });
    this.#end();
  }

  fail(message: string): void {
    // Only the first failure is reported, and none after the run has completed or been cancelled.
    if (this.#phase === 'ended') return;
    this.#end();
    this.#options.onFailed(message);
  }

  /**
   * Runs when the socket opens. The feed is created before the start message, because that message
   * needs the actual sample rate. Blocks are dropped until the phase is "recording", so no sound
   * can precede the start message.
   */
  #begin(): void {
    const { scene, capabilities, onStatus, onTimeLimit } = this.#options;
    try {
      const feed = feedFromMicrophone(this.#stream!, sampleRate, (block) => this.#sendBlock(block));
      if (!feed) return this.fail(t('dictation.unsupportedBrowser'));
      // Stored before the message is sent, so that `#end` can close the feed if sending throws.
      this.#feed = feed;
      this.#send({
        case: 'start',
        value: {
          options: { scene: enumValue(DictationScene, scene) },
          sampleRate: feed.sampleRate,
          channels: 1,
          encoding: dictationEncoding,
        },
      });
    } catch (failure) {
      return this.fail(messageOf(failure, 'dictation.failed'));
    }
    this.#phase = 'recording';
    this.#times.started = performance.now();
    const endAtLimit = () => {
      this.stop();
      onTimeLimit();
    };
    // Stops 200 ms before the service's limit, but not before one second: 60,000 gives 59,800, and
    // 1,100 gives 1,000.
    this.#selfStop = setTimeout(endAtLimit, Math.max(1000, capabilities.max_duration_ms - 200));
    onStatus('recording');
  }

  #sendBlock(block: Float32Array): void {
    if (this.#phase !== 'recording') return;
    const { capabilities, onLevel } = this.#options;
    onLevel?.(audioLevelFromSamples(block));
    const frameSize = Math.min(capabilities.max_audio_frame_bytes, maxFrameBytes);
    // A frame size of 0 would keep the loop below from ever advancing.
    if (frameSize < 1) return this.fail(t('dictation.unavailable'));
    if (this.#socket!.readyState !== WebSocket.OPEN) return this.fail(t('dictation.disconnected'));
    // A block may need several messages: 8192 bytes with a frame size of 3200 are sent as 3200,
    // 3200 and 1792 bytes.
    const pcm = floatToPcm16(block);
    for (let start = 0; start < pcm.length; start += frameSize)
      this.#send({ case: 'audio', value: pcm.subarray(start, start + frameSize) });
  }

  /**
   * Needs an open socket, which the callers make sure of. Each message takes the next sequence
   * number, so all messages have to go through here.
   */
  #send(frame: Frame): void {
    const message = create(DictationClientMessageSchema, {
      sessionId: this.sessionId,
      sequence: this.#sent,
      frame,
    });
    this.#sent += 1n;
    this.#socket!.send(toBinary(DictationClientMessageSchema, message));
  }

  #startResponseTimeout(): void {
    // Each message restarts the wait, so a long answer may take more than 10 seconds in total as
    // long as no gap is that long.
    clearTimeout(this.#responseTimeout);
    this.#responseTimeout = setTimeout(
      () => this.fail(t('dictation.disconnected')),
      responseTimeoutMs,
    );
  }

  #receive(data: unknown): void {
    // While the user is speaking, the service may be silent for any time. Data that isn't an
    // `ArrayBuffer` is ignored below, but still counts as a response.
    if (this.#phase === 'stopped') this.#startResponseTimeout();
    if (!(data instanceof ArrayBuffer)) return;
    let message: DictationServerMessage;
    try {
      message = fromBinary(DictationServerMessageSchema, new Uint8Array(data));
    } catch {
      return this.fail(t('dictation.badResponse'));
    }
    // The numbers must rise, but may skip some: after 5, 7 is accepted, while 5 and 4 end the
    // dictation.
    if (message.sequence <= this.#received) return this.fail(t('dictation.badResponse'));
    this.#received = message.sequence;
    this.#handleEvent(message.event);
  }

  #handleEvent(event: DictationServerMessage['event']): void {
    switch (event.case) {
      case 'partial':
        this.#times.firstPartial ??= performance.now();
        return this.#showPartial(event.value.text);
      case 'rawFinal':
        this.#times.rawFinal ??= performance.now();
        // A waiting partial text would otherwise be shown after the final one and overwrite it.
        this.#dropPartial();
        return this.#options.onRawFinal(event.value.text);
      case 'refineDelta':
        // Only the time of the first piece is kept. The polished text itself is taken from the
        // `completed` event.
        this.#times.firstRefined ??= performance.now();
        return undefined;
      case 'completed':
        return this.#complete(event.value);
      case 'failed':
        return this.fail(event.value.message || t('dictation.failed'));
      default:
        // An event that is missing or unknown ends the dictation with an error.
        return this.fail(t('dictation.badResponse'));
    }
  }

  /**
   * The first text starts the timer, and later ones only replace the waiting text. With texts at
   * 0, 30 and 60 ms, `onPartial` is called once, at about 80 ms, with the third.
   */
  #showPartial(text: string): void {
    if (this.#partial) {
      this.#partial.text = text;
      return;
    }
    const timer = setTimeout(() => {
      const latest = this.#partial!.text;
      this.#partial = undefined;
      this.#options.onPartial(latest);
    }, partialIntervalMs);
    this.#partial = { text, timer };
  }

  #dropPartial(): void {
    clearTimeout(this.#partial?.timer);
    this.#partial = undefined;
  }

  #complete(completed: DictationCompleted): void {
    const isHeard = completed.rawText || completed.refinedText;
    // With no text at all, a duration of 2000 ms still completes normally, and 2001 ms is reported
    // as an error.
    if (!isHeard && completed.audioDurationMs > shortestSpeechMs)
      return this.fail(t('dictation.nothingHeard'));
    this.#options.onCompleted({
      session_id: this.sessionId,
      raw_text: completed.rawText,
      refined_text: completed.refinedText,
      degraded: completed.degraded,
      audio_duration_ms: completed.audioDurationMs,
      metrics: dictationMetrics(this.#times, performance.now()),
    });
    this.#end();
  }

  /**
   * Runs in `stop` and again in `#end`. The feed is cleared so that it is closed only once. The
   * tracks are stopped separately because a run that ends while opening may have a stream but no
   * feed.
   */
  #releaseAudio(): void {
    clearTimeout(this.#selfStop);
    this.#feed?.close();
    this.#feed = undefined;
    if (this.#stream) stopStreamTracks(this.#stream);
  }

  #end(): void {
    if (this.#phase === 'ended') return;
    // Set first, so that a callback that calls `stop`, `cancel` or `fail` from here on changes
    // nothing.
    this.#phase = 'ended';
    // Must precede the closing of the socket, whose `close` event would otherwise be handled as a
    // lost connection.
    this.#life.abort();
    clearTimeout(this.#responseTimeout);
    this.#dropPartial();
    this.#releaseAudio();
    this.#socket?.close();
    this.#options.onStatus('idle');
  }
}

/** Starts a dictation. Its text, its end and all failures are reported to the callbacks in `options`. */
export function startDictationSession(options: DictationSessionOptions): DictationSessionHandle {
  // The callbacks can already be called before this function returns: "connecting" at a normal
  // start, or "idle" and an error if the browser or the service lacks what is needed. They can't
  // rely on the returned handle yet.
  const run = new DictationRun(options);
  if (!navigator.mediaDevices?.getUserMedia) run.fail(t('dictation.unsupportedBrowser'));
  else if (!options.capabilities.supported_encodings.includes(dictationEncoding))
    run.fail(t('dictation.unavailable'));
  else void run.open();
  // After an immediate failure the handle is still returned, and its methods do nothing.
  return run;
}
