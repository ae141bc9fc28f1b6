import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

/** Measures how long each step of saving a recording takes, and reports the times to telemetry. */
export function finishStopwatch() {
  const timings: Record<string, number> = {};
  let since = performance.now();
  return {
    note(step: string): void {
      timings[step] = Math.round(performance.now() - since);
      since = performance.now();
    },
    report(recordedSeconds: number): void {
      const total = Object.values(timings).reduce((sum, spent) => sum + spent, 0);
      const details = { ...timings, recorded_seconds: recordedSeconds, total_ms: total };
      console.warn('[recording-finish]', details);
      reportClientErrorThrottled('recording-finish', 'segmented_finish_timing', details);
    },
  };
}
