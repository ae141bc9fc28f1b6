/*
 * A change of the audio context's state leads to a report and a wake-up when the sound stops, and
 * to a second report with the duration when it runs again. In between, `interruptedAt` holds the
 * start, so further changes wake the mixer without another report. A change of media devices wakes
 * it too. Aborting the signal removes both listeners.
 */
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import type { SoundMixer } from './soundMixer.ts';

const kind = 'conference-program-audio';

/** Keeps the sound of a programme awake until the signal ends that, and tells the service when it was not. */
export function watchSound(mixer: SoundMixer, signal: AbortSignal): void {
  const { context } = mixer;
  let interruptedAt: number | undefined;

  function report(event: string, details: { interrupted_ms?: number } = {}): void {
    const record = {
      event,
      audio_context_state: context.state,
      audio_sources: mixer.inputCount,
      ...visibilityDiagnostics(),
      ...details,
    };
    console.warn(`[${kind}]`, record);
    reportClientErrorThrottled(kind, event, record);
  }

  function follow(): void {
    const { state } = context;
    if (state === 'closed') return;
    if (state === 'running') {
      // A context that starts normally gets here without an interruption, so nothing is reported.
      if (interruptedAt === undefined) return;
      report('audio_context_recovered', { interrupted_ms: Date.now() - interruptedAt });
      interruptedAt = undefined;
      return;
    }
    if (interruptedAt === undefined) {
      interruptedAt = Date.now();
      report(`audio_context_${state}`);
    }
    mixer.wake();
  }

  context.addEventListener('statechange', follow, { signal });
  navigator.mediaDevices?.addEventListener('devicechange', () => mixer.wake(), { signal });
}
