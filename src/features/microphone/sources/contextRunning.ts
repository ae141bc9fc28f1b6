import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';

/** Whether an audio context may run. In native applications this is allowed even while the page is hidden. */
const mayRun = (): boolean =>
  document.visibilityState === 'visible' || buildConfig.target === 'shell' || isDesktopHost();

/** Resumes an audio context whenever the browser or the system has suspended it, until the signal is aborted. */
export function keepContextRunning(
  context: AudioContext,
  signal: AbortSignal,
  onRefused: () => void = () => undefined,
): void {
  const resume = () => {
    if (context.state !== 'running' && context.state !== 'closed' && mayRun())
      context.resume().catch(onRefused);
  };
  context.addEventListener('statechange', resume, { signal });
  for (const event of ['visibilitychange', 'pointerdown', 'keydown'])
    document.addEventListener(event, resume, { signal });
  for (const event of ['focus', 'pageshow']) window.addEventListener(event, resume, { signal });
  resume();
}

/** Time between two attempts to resume a suspended context. */
const resumeIntervalMs = 4000;

/** Calls `onChange` when the audio context of a recording is suspended, and when the context runs again. */
export function watchStandstill(
  context: AudioContext,
  signal: AbortSignal,
  isPaused: () => boolean,
  onChange: (standsStill: boolean) => void,
): void {
  let waking: ReturnType<typeof setInterval> | undefined;
  const wake = () => {
    // During a pause, the device's sound belongs to other applications.
    if (!isPaused()) context.resume().catch(() => {});
  };
  const update = () => {
    clearInterval(waking);
    const standsStill = context.state !== 'running' && context.state !== 'closed';
    if (standsStill) waking = setInterval(wake, resumeIntervalMs);
    onChange(standsStill);
  };
  context.addEventListener('statechange', update, { signal });
  signal.addEventListener('abort', () => clearInterval(waking));
}
