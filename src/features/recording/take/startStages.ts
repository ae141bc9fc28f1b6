import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';

/** These stages wait for an answer of the user, so they may take any time. */
const ofUser = new Set(['permissions', 'capture']);
const slowMs = 3000;

/** Measures how long each stage of a start takes, and reports a start that was slow or has failed. */
export class StartStages {
  /**
   * Set if the start has failed. The recorder's error can't be used for this, because the page may have removed it
   * already.
   */
  hasFailed = false;
  readonly #timings: Record<string, number> = {};
  #stage = 'permissions';
  #since = performance.now();

  enter = (stage: string): void => {
    const now = performance.now();
    this.#timings[this.#stage] = (this.#timings[this.#stage] ?? 0) + Math.round(now - this.#since);
    this.#stage = stage;
    this.#since = now;
  };

  report(source: RecordingSource): void {
    const stage = this.#stage;
    this.enter(stage);
    const details = { source, stage, timings_ms: this.#timings, ...visibilityDiagnostics() };
    console.info('[recording-start]', details);
    const isSlow = Object.entries(this.#timings).some(
      ([name, spent]) => !ofUser.has(name) && spent >= slowMs,
    );
    if (this.hasFailed) reportClientErrorThrottled('recording-start', 'failed', details);
    else if (isSlow) reportClientErrorThrottled('recording-start', 'slow', details);
  }
}
