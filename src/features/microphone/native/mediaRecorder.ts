/*
 * Turns calls that return at once into slow requests to the phone. Each call checks and changes
 * `state` immediately, then adds its request to one promise chain, so requests reach the capture
 * in the order of the calls. Stopping hands over the file first and fires `onstop` last.
 */
import type { CaptureRecorder } from '../captureShapes.ts';
import type { NativeRecorderCapture } from './nativeRecorderCapture.ts';
import { NATIVE_RECORDER_MIME_TYPE } from './recorderPlugin.ts';

/** The phone's own recorder with the interface of a `MediaRecorder`. Delivers the whole recording at its end. */
export class NativeMediaRecorder implements CaptureRecorder {
  readonly mimeType = NATIVE_RECORDER_MIME_TYPE;
  state: RecordingState = 'inactive';
  ondataavailable: CaptureRecorder['ondataavailable'] = null;
  onerror: CaptureRecorder['onerror'] = null;
  onstop: CaptureRecorder['onstop'] = null;
  #steps: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly capture: NativeRecorderCapture,
    readonly stream: MediaStream,
  ) {}

  /**
   * Only resumes, so the capture must have been started before.
   */
  start = (): void => this.#change(['inactive'], 'recording', () => this.capture.resume());
  pause = (): void => this.#change(['recording'], 'paused', () => this.capture.pause());
  resume = (): void => this.#change(['paused'], 'recording', () => this.capture.resume());
  stop = (): void => this.#change(['recording', 'paused'], 'inactive', () => this.#finish());
  discard = (): Promise<void> => this.capture.discard();

  /** Runs the steps one after another, because the phone needs some time for each. */
  #change(from: RecordingState[], to: RecordingState, step: () => Promise<unknown>): void {
    // A call that doesn't fit the current state is ignored, as in a second `stop`.
    if (!from.includes(this.state)) return;
    this.state = to;
    this.#steps = this.#steps.then(step).catch((failure) => {
      console.error(`[native-recorder] ${to} failed`, failure);
      // A pause or resume that fails after `stop` was called is only logged, because the file may
      // still arrive.
      if (this.state !== 'inactive') this.#reportError();
    });
  }

  async #finish(): Promise<void> {
    try {
      const { file } = await this.capture.stop();
      this.ondataavailable?.({ data: file });
    } catch (failure) {
      console.error('[native-recorder] stop failed', failure);
      this.#reportError();
    }
    // Runs after a failure too, so that nobody waits for the end in vain.
    this.onstop?.();
  }

  #reportError = (): void => this.onerror?.(new Event('error'));
}
