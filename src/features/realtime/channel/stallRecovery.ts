import type { CaptureContext } from './channel.ts';

/** Some browsers say that audio runs while none comes: a suspend and a resume wake it up. */
export class AudioContextStallRecovery {
  isRecovering = false;
  #lastFrameAt?: number;
  readonly #context: CaptureContext;
  readonly #mayAct: () => boolean;

  constructor(context: CaptureContext, mayAct: () => boolean) {
    this.#context = context;
    this.#mayAct = mayAct;
  }

  /** Tries once for each last frame. Tells whether it does. */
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
      // It may have been closed meanwhile.
      const { state } = this.#context as { state: AudioContextState };
      if (this.#mayAct() && state !== 'closed') await this.#context.resume();
    } catch {
      // The next second shows whether sound comes in.
    }
    this.isRecovering = false;
  }
}
