import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';

/** In the first two the user has to answer, which may take any time. */
const ofUser = new Set(['permissions', 'capture']);
const slowMs = 3000;

/** How long each stage of a start took, and whether it failed. */
export class StartStages {
  /** What the recorder shows of it is gone as soon as the user has been told. */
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
