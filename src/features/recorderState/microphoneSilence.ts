/** For this time after a return to the page, silence may mean that the microphone is still lost. */
const graceMs = 20_000;
const silenceMs = 4000;

/** Notices when a microphone delivers only silence, because the phone has not returned it after an interruption. */
export class MicrophoneSilence {
  #since?: number;
  #watchedUntil = 0;

  /** Watches for the beginning of a silence during the next 20 seconds. */
  watch(): void {
    this.#watchedUntil = Date.now() + graceMs;
  }

  /** Notes the next frame. Returns true if the microphone has been silent for too long. */
  lastsTooLong(isSilent: boolean, time: number): boolean {
    if (!isSilent) {
      this.#since = undefined;
      return false;
    }
    if (this.#since === undefined && time > this.#watchedUntil) return false;
    this.#since ??= time;
    if (time - this.#since < silenceMs) return false;
    this.#since = undefined;
    return true;
  }
}
