/** Measures how much audio of a session the service has processed, in milliseconds. */
export class RealtimeAudioProgress {
  acceptedAudioMs = 0;
  transcriptEndMs = 0;
  lastAdvancedAt = Date.now();

  reset(now: number): void {
    this.acceptedAudioMs = 0;
    this.transcriptEndMs = 0;
    this.resume(now);
  }

  /** Restarts the timeout after an interruption that the service didn't cause. */
  resume(now: number): void {
    this.lastAdvancedAt = now;
  }

  observe(kind: 'audio' | 'transcript', ms: number, now: number): void {
    if (!Number.isSafeInteger(ms) || ms < 0) return;
    const before = this.#reachedMs();
    if (kind === 'audio') this.acceptedAudioMs = Math.max(this.acceptedAudioMs, ms);
    else this.transcriptEndMs = Math.max(this.transcriptEndMs, ms);
    if (this.#reachedMs() > before) this.lastAdvancedAt = now;
  }

  stalled(capturedMs: number, now: number): boolean {
    return capturedMs - this.#reachedMs() > 10_000 && now - this.lastAdvancedAt >= 15_000;
  }

  #reachedMs(): number {
    return Math.max(this.acceptedAudioMs, this.transcriptEndMs);
  }
}
