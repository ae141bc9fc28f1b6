import type { CaptureContext } from './channel.ts';

/** Restarts an audio context that delivers no sound although its state is "running". This happens in some browsers. */
export class AudioContextStallRecovery {
  isRecovering = false;
  #lastFrameAt?: number;
  readonly #context: CaptureContext;
  readonly #mayAct: () => boolean;

  constructor(context: CaptureContext, mayAct: () => boolean) {
    this.#context = context;
    this.#mayAct = mayAct;
  }

  /**
   * Suspends and resumes the context, but only once until another frame arrives. Returns whether this restart has
   * begun.
   */
  recover(frameAt: number): boolean {
    const isTried = this.isRecovering || this.#lastFrameAt === frameAt;
    if (!this.#mayAct() || this.#context.state !== 'running' || isTried) return false;
    this.#lastFrameAt = frameAt;
    void this.#cycle();
    return true;
  }

  async #cycle(): Promise<void> {
    this.isRecovering = true;
    try {
      await this.#context.suspend();
      // The context may have been closed during the `await`.
      const { state } = this.#context as { state: AudioContextState };
      if (this.#mayAct() && state !== 'closed') await this.#context.resume();
    } catch {
      // The next health check shows whether sound comes in.
    }
    this.isRecovering = false;
  }
}
