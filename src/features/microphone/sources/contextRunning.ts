import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';

/** Native shells let the page run on while nobody sees it. */
const mayRun = (): boolean =>
  document.visibilityState === 'visible' || buildConfig.target === 'shell' || isDesktopHost();

/** Lets a context run again that the browser or the system has stopped, until the signal ends the capture. */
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

/** The system may want a hidden page to be still for a moment. */
const patienceMs = 4000;

/**
 * Tells when the browser stops what is being recorded, and when it goes on. It is woken up though nobody sees the page,
 * but not while it is paused: then the sound of the device belongs to others.
 */
export function watchStandstill(
  context: AudioContext,
  signal: AbortSignal,
  isPaused: () => boolean,
  onChange: (standsStill: boolean) => void,
): void {
  let waking: ReturnType<typeof setInterval> | undefined;
  const wake = () => {
    if (!isPaused()) context.resume().catch(() => {});
  };
  const follow = () => {
    clearInterval(waking);
    const standsStill = context.state !== 'running' && context.state !== 'closed';
    if (standsStill) waking = setInterval(wake, patienceMs);
    onChange(standsStill);
  };
  context.addEventListener('statechange', follow, { signal });
  signal.addEventListener('abort', () => clearInterval(waking));
}
